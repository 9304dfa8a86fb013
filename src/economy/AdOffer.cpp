#include "economy/AdOffer.h"
#include "core/GameRules.h"
#include "core/PlayerManager.h"

bool AdsFeatures::Enabled() { return GameRules::Current->Ads && PlayerManager::Players->size() < 2; }
