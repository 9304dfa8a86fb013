#include "boat/BoatTrigger.h"
#include "boat/Boat.h"
#include "core/PlayerManager.h"
#include "core/RigidbodySync.h"
#include "engine/physics/Collider.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerMovement.h"
#include <algorithm>

FIELDS(BoatTrigger)

// Things have several colliders.
template<class T> static void AddOnce(std::vector<Ref<T>>& list, const Ref<T>& found) {
    if (std::find(list.begin(), list.end(), found) == list.end()) list.push_back(found);
}

void BoatTrigger::OnCreate() { _boat = object.GetInParents<Boat>(); }

void BoatTrigger::OnTriggerStay(Collider& other) {
    if (PlayerManager::IsLocalPlayer(other.object))
        _foundLocalPlayer = true;
    else if (const Item* item = ItemManager::Get(other); item && item->RigidbodySync())
        AddOnce(_itemsFound, item->RigidbodySync());
    else if (other.object.Tag() == "Bait")
        AddOnce(_baitsFound, Ref<Object>(&other.object));
}

void BoatTrigger::OnStep() {
    Player* player = *Player::LocalPlayer;
    bool isAboard = std::exchange(_foundLocalPlayer, false) && player;
    if (player && player->Movement()->OnBoat() != isAboard) player->Movement()->SetBoat(isAboard);
    _boat->SetLocalPlayerOnBoat(isAboard ? player : nullptr);

    LetItemsGo();
    for (const Ref<RigidbodySync>& item : _itemsFound) item->SetBoat(true);
    std::swap(_itemsOnBoat, _itemsFound);
    std::swap(_baitsOnBoat, _baitsFound);
    _itemsFound.clear();
    _baitsFound.clear();
}

void BoatTrigger::LetItemsGo() {
    for (const Ref<RigidbodySync>& item : _itemsOnBoat)
        if (item && std::find(_itemsFound.begin(), _itemsFound.end(), item) == _itemsFound.end())
            item->SetBoat(false);
}

void BoatTrigger::OnDestroy() {
    _itemsFound.clear();
    LetItemsGo();
    if (Player* player = *Player::LocalPlayer) player->Movement()->SetBoat(false);
}
