#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Item;
class Template;

// The lava in the volcano's crater. It sets fire to people. Items that they drop in are cooked and thrown back. A dead
// whale stays in the lava, and the last boss comes out instead.
class MainLava : public Component {
    COMPONENT(MainLava, Component)
public:
    static inline Static<Ref<MainLava>> Instance; // while the volcano's island is loaded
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
