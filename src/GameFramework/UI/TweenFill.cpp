#include "GameFramework/UI/TweenFill.h"
#include "engine/ui/Picture.h"

namespace GameFramework {

FIELDS(TweenFill, from, to)

float TweenFill::value() const {
    auto* image = Get<Picture>();
    return image ? image->Fill() : 0;
}

void TweenFill::SetValue(float value) {
    if (auto* image = Get<Picture>()) image->SetFill(value);
}

} // namespace GameFramework
