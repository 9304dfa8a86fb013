#pragma once
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"

class Item;

// What the host tells every client about the world, without a thing of its own in it that could tell. Comes with the
// Server.
class ObserverToLocalAdapter : public NetComponent {
    COMPONENT(ObserverToLocalAdapter, NetComponent)
public:
    ObserverToLocalAdapter();

    static inline Static<Ref<ObserverToLocalAdapter>> Instance;

    ObserverCall<Ref<Item>, uint8_t> PlayImpactSound;
    // The ground trembles for so many seconds before.
    ObserverCall<int> EruptVolcano{this, 1, &ObserverToLocalAdapter::ShowEruption};

protected:
    void OnCreate() override { Instance = this; }

private:
    Routine ShowEruption(int delay);
};
