#pragma once
#include "engine/scene/Component.h"

class ScreenRect;

namespace GameFramework {

// Puts parts of a screen back to their places whenever the screen appears.
class AnimationUIRect : public Component {
    COMPONENT(AnimationUIRect, Component)
public:
    void AnimScaleIn(); // back to full size
    // Back to their anchors.
    void AnimRightIn() { PutBack(rectAnimRight); }
    void AnimLeftIn() { PutBack(rectAnimLeft); }
    void AnimTopIn() { PutBack(rectAnimTop); }
    void AnimBotIn() { PutBack(rectAnimBot); }
    void AnimLeftOut(); // moves the parts of `rectAnimRight` out of the screen to the left

protected:
    void OnEnable() override;

private:
    using Rects = std::vector<Ref<ScreenRect>>;
    static void PutBack(const Rects& rects);

    Rects rectAnimScale, rectAnimRight, rectAnimLeft, rectAnimTop, rectAnimBot;
};

} // namespace GameFramework
