#include "world/HoopTrigger.h"
#include "effects/VFXManager.h"
#include "items/Item.h"
#include "items/ItemManager.h"

FIELDS(HoopTrigger)

void HoopTrigger::OnTriggerEnter(Collider& other) {
    const Item* item = ItemManager::Get(other);
    bool isShrimp = item && item->IsAlive() && item->object.Name().find("Shrimp") != std::string::npos;
    if (isShrimp) VFXManager::Play("LavaBarf", object.Position());
}
