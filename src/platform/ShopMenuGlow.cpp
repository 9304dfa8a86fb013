#include "platform/ShopMenuGlow.h"
#include "platform/EventCountDownManager.h"

FIELDS(ShopMenuGlow, glow)

void ShopMenuGlow::OnFrame() { glow->SetActive(EventCountDownManager::CanExecute()); }
