#pragma once
#include "GameFramework/UI/UITweener.h"
#include <optional>

namespace GameFramework {

// Moves, turns and scales the object until it matches another object, even if that one moves.
class TweenTransform : public UITweener {
    COMPONENT(TweenTransform, UITweener)
public:
    Ref<Object> from, to; // from none: starts at the object's own place
    bool parentWhenFinished = false;

    void SetEnd(Object* end);

protected:
    void OnUpdate(float factor, bool isFinished) override;

private:
    struct Place {
        Vec3 position;
        Quat rotation;
        Vec3 scale;
    };
    static Place PlaceOf(const Object& object);
    std::optional<Place> _begin;
};

} // namespace GameFramework
