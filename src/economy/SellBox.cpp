#include "economy/SellBox.h"
#include "economy/MoneyManager.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "items/Item.h"
#include "items/ItemManager.h"

FIELDS(SellBox)

void SellBox::OnTriggerStay(Collider& collider) {
    Item* item = Network::IsServer() ? ItemManager::Get(collider) : nullptr;
    if (!item || !item->IsLeftAlone() || ObstacleTo(*item)) return;
    MoneyManager::SellItem(*item);
    item->DestroyItem(DestroyReason::Default);
}
