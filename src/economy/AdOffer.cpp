#include "economy/AdOffer.h"
#include "core/PlayerManager.h"
#include "economy/DailyTaskManager.h"
#include "modes/arena/DurorOzudiMode.h"

bool AdsFeatures::Enabled() { return PlayerManager::Players->size() < 2 && !DurorOzudiMode::Active; }

bool AdsFeatures::MayDeliver() {
    return Enabled() && DailyTaskManager::CanExecutions(DailyTaskManager::DeliveryAdsKey);
}
