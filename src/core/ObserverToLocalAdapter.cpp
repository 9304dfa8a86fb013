#include "core/ObserverToLocalAdapter.h"
#include "audio/AudioImpactManager.h"
#include "items/Item.h"

FIELDS(ObserverToLocalAdapter)

ObserverToLocalAdapter::ObserverToLocalAdapter()
    : PlayImpactSound(this, 0, &AudioImpactManager::PlayReceivedImpactSound) {}
