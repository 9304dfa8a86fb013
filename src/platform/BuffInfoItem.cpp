#include "platform/BuffInfoItem.h"
#include "engine/core/Format.h"
#include "engine/ui/Label.h"
#include <cmath>

FIELDS(BuffInfoItem, _buff, TimeText)

void BuffInfoItem::Refresh() { SetRemaining(PlayerBuffManager::Instance()->GetRemainingSeconds(_buff)); }

void BuffInfoItem::SetRemaining(float seconds) {
    auto left = static_cast<int>(std::ceil(std::max(seconds, 0.0f)));
    if (left == std::exchange(_shownSeconds, left)) return;
    object.SetActive(left > 0);
    TimeText->SetText(Format("{}:{:D2}", left / 60, left % 60));
}
