/*
 * Connects the vector tweener to a two-dimensional screen position: z is read as 0 and dropped on
 * writing.
 */
#include "GameFramework/UI/TweenAnchorPosition.h"
#include "engine/ui/ScreenRect.h"

namespace GameFramework {

FIELDS(TweenAnchorPosition)

Vec3 TweenAnchorPosition::value() const {
    Vec2 place = ScreenRect::Of(object).Position();
    return {place.x, place.y, 0};
}

void TweenAnchorPosition::SetValue(Vec3 value) { ScreenRect::Of(object).SetPosition({value.x, value.y}); }

} // namespace GameFramework
