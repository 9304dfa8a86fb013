#pragma once
#include "engine/scene/Component.h"

class ScreenRect;

namespace GameFramework {

// Parts of a screen that are put back to where they rest whenever it appears, wherever they have gone meanwhile.
class AnimationUIRect : public Component {
    COMPONENT(AnimationUIRect, Component)
public:
    void AnimScaleIn(); // to its full size
    // To their anchors.
    void AnimRightIn() { PutBack(rectAnimRight); }
    void AnimLeftIn() { PutBack(rectAnimLeft); }
    void AnimTopIn() { PutBack(rectAnimTop); }
    void AnimBotIn() { PutBack(rectAnimBot); }
    void AnimLeftOut(); // what belongs to the right leaves the screen on its left

protected:
    void OnEnable() override;

private:
    using Rects = std::vector<Ref<ScreenRect>>;
    static void PutBack(const Rects& rects);

    Rects rectAnimScale, rectAnimRight, rectAnimLeft, rectAnimTop, rectAnimBot;
};

} // namespace GameFramework
