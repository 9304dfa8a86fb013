#pragma once
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"

class Item;

// What the host tells every client about events that belong to no object of the world. Created together with the
// Server.
class ObserverToLocalAdapter : public NetComponent {
    COMPONENT(ObserverToLocalAdapter, NetComponent)
public:
    ObserverToLocalAdapter();

    static inline Static<Ref<ObserverToLocalAdapter>> Instance;

    ObserverCall<Ref<Item>, uint8_t> PlayImpactSound;
    // The argument is how many seconds the ground trembles before the eruption.
    ObserverCall<int> EruptVolcano{this, 1, &ObserverToLocalAdapter::ShowEruption};

protected:
    void OnCreate() override { Instance = this; }

private:
    Routine ShowEruption(int delay);
};
