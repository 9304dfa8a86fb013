#pragma once
#include "engine/scene/Component.h"

// Flattens the plants on which a boat comes to lie; otherwise they would grow through its deck.
class BoatPlants : public Component {
    COMPONENT(BoatPlants, Component)
protected:
    void OnFrame() override;

private:
    void Flatten() const;

    Vec3 _size = Vec3::One; // metres; the room below the deck, down to the ground under the keel

    Vec3 _place;          // where the boat was a moment ago
    bool _isFlat = false; // nothing grows below the boat
    double _nextLook = 0; // game time
};
