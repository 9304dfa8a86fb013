#pragma once
#include "engine/scene/Component.h"

class Body;
class Item;

// Stands beside each body of an item, the main one too, and tells the item what the body touches.
class ItemExtraRigidbody : public Component {
    COMPONENT(ItemExtraRigidbody, Component)
public:
    void SetItem(Item* item);
    const Ref<Body>& Rig() const { return _rig; }
    bool IsColliding() const;
    // The damping that the body has in air.
    float OrigLinearDamping() const { return _origLinearDamping; }
    float OrigAngularDamping() const { return _origAngularDamping; }

protected:
    void OnCreate() override;
    void OnContactBegin(const Contact& contact) override;
    void OnContactStay(const Contact& contact) override { OnContact(contact); }

private:
    void OnContact(const Contact& contact);
    void HurtCreature(const Contact& contact) const;

    Ref<Item> _item;
    Ref<Body> _rig;
    float _origLinearDamping = 0, _origAngularDamping = 0;
    uint64_t _lastContactStep = 0;
};
