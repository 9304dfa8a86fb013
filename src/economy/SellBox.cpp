#include "economy/SellBox.h"
#include "GameFramework/SoundManager.h"
#include "economy/MoneyManager.h"
#include "engine/core/Format.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "items/LookAtPrompt.h"
#include "player/Player.h"
#include "player/PlayerHolding.h"
#include "texts/LocalizationManager.h"

FIELDS(SellBox)

const std::string* SellBox::ObstacleTo(const Item& item) {
    if (item.IsAlive()) return &LocalizationManager::Text("StillAlive");
    return item.TotalWorth() > 0 ? nullptr : &LocalizationManager::Text("Worthless");
}

void SellBox::OnTriggerStay(Collider& collider) {
    Item* item = Network::IsServer() ? ItemManager::Get(collider) : nullptr;
    if (!item || !item->IsLeftAlone() || ObstacleTo(*item)) return;
    MoneyManager::SellItem(*item);
    item->DestroyItem(DestroyReason::NPC);
}

void SellBox::Hover() {
    Item* held = Player::LocalPlayer->Holding()->HeldItem();
    int worth = held ? held->TotalWorth() : 0;
    if (!IsHovering() || held != _offered || worth != _worth) {
        _offered = held;
        _worth = worth;
        LookAtPrompt prompt{.text = held ? held->GetName() : LocalizationManager::Text("SellBox")};
        if (const std::string* obstacle = held ? ObstacleTo(*held) : nullptr)
            prompt.text += Format("\n<size=70%>({0})</size>", *obstacle);
        else if (held)
            prompt.actions = {UseAction(LocalizationManager::Text("Sell"), std::to_string(worth))};
        ShowPrompt(prompt);
    }
    Interactable::Hover();
}

void SellBox::Interact(Player* player) {
    Interactable::Interact(player);
    Item* held = player->Holding()->HeldItem();
    if (!held || ObstacleTo(*held)) return GameFramework::SoundManager::PlayError();
    held->ThrowTo(object.Position());
}
