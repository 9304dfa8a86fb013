#include "items/ItemExtraRigidbody.h"
#include "audio/AudioImpactManager.h"
#include "core/RigidbodySync.h"
#include "engine/physics/Body.h"
#include "engine/physics/Contact.h"
#include "engine/scene/Time.h"
#include "items/Item.h"
#include "world/WaterManager.h"

FIELDS(ItemExtraRigidbody)

void ItemExtraRigidbody::OnCreate() {
    _rig = Get<Body>();
    _origLinearDamping = _rig->Damping();
    _origAngularDamping = _rig->AngularDamping();
}

// Contacts are told after the step in which they were found.
bool ItemExtraRigidbody::IsColliding() const {
    return _lastContactStep > 0 && Time::Step() - _lastContactStep <= 1;
}

void ItemExtraRigidbody::OnContactBegin(const Contact& contact) {
    OnContact(contact);
    if (!_item || contact.otherObject.IsPartOf(_item->object) || _rig->IsKinematic()) return;
    if (!WaterManager::IsUnderWater(contact.point)) AudioImpactManager::PlayLocalImpactSound(*_item, contact);
}

void ItemExtraRigidbody::OnContact(const Contact& contact) {
    if (!_item || contact.otherObject.IsPartOf(_item->object)) return;
    _lastContactStep = Time::Step();
    _item->RigidbodySync()->OnCollision(contact);
}
