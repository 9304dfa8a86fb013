#pragma once
#include "engine/scene/Component.h"

class Item;
class Template;

// Where the albatross looks for food: a dead tuna that is left lying in this zone for a while brings it.
class AlbatrossSpawner : public Component {
    COMPONENT(AlbatrossSpawner, Component)
protected:
    void OnTriggerStay(Collider& collider) override;

private:
    void Spawn(Item& lure);

    Template* _albatross = nullptr;
    Template* _albatrossFood = nullptr;
    Ref<Object> _spawnPoint;
    float _secondsWithFoodInZone = 3.3f;

    Ref<Item> _lure;
    double _since = 0, _lastSeen = 0; // it lies there
};
