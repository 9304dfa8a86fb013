#pragma once
#include "engine/scene/Component.h"

// The waters around an island: players that come there together go on to it, if it is open to them.
class IslandSpawner : public Component {
    COMPONENT(IslandSpawner, Component)
public:
    uint8_t IslandIndex() const { return _islandIndex; }

protected:
    void OnTriggerEnter(Collider& other) override;

private:
    uint8_t _islandIndex = 0;
};
