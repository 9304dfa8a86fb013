#pragma once
#include "GameFramework/UI/UITweener.h"
#include <optional>

namespace GameFramework {

// Goes to where another object is, and becomes as large, also while that moves.
class TweenTransform : public UITweener {
    COMPONENT(TweenTransform, UITweener)
public:
    Ref<Object> from, to; // from where it is when there is nothing to come from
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
