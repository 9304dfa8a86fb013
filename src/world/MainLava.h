#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Item;
class Template;

// The lava in the volcano's crater. It sets fire to people, and throws back what they drop in, well done. A dead whale it
// keeps; what comes back is the last boss.
class MainLava : public Component {
    COMPONENT(MainLava, Component)
public:
    static inline Static<Ref<MainLava>> Instance; // while its island is there
    bool IsErupting = false;                      // on every peer: the last boss is about to come

protected:
    void OnCreate() override { Instance = this; }
    void OnTriggerStay(Collider& collider) override;

private:
    void Grill(Item& item);
    Routine SpawnWhale();

    Template* _whale = nullptr;
    Template* _mutatedWhale = nullptr;
    Ref<Object> _spawnPoint;
    float _playerUpForce = 8; // of what it throws back, in metres a second

    double _timeOfLastGrill = -1;
    bool _isSpawningWhale = false;
};
