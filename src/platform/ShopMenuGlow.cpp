#include "platform/ShopMenuGlow.h"
#include "engine/scene/Time.h"
#include "engine/ui/Picture.h"
#include "platform/EventCountDownManager.h"
#include <cmath>

FIELDS(ShopMenuGlow, glow)

static constexpr float MinAlpha = 0.3f, MoreAlpha = 0.4f, Growth = 0.07f;

void ShopMenuGlow::OnFrame() {
    bool waits = EventCountDownManager::CanExecute();
    glow->object.SetActive(waits);
    if (!waits) return;
    auto pulse = static_cast<float>(std::sin(2 * Time::Real()) * 0.5 + 0.5);
    glow->SetColor({1, 1, 1, MinAlpha + MoreAlpha * pulse});
    glow->object.SetLocalScale(Vec3::One * (1 + Growth * pulse));
}
