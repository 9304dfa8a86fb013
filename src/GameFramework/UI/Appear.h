#pragma once
#include "engine/scene/Tween.h"

class CanvasGroup;

// How parts of the screen come and go. What they were doing before ends, except when they shrink.
class Appear {
public:
    static Tween PopUp(Object* object, float seconds = 0.25f); // from nothing to its size
    static void Shrink(Object* object, float seconds = 0.25f); // until it is gone
    static Tween Fade(const Ref<CanvasGroup>& group, float alpha, float seconds = 0.5f);
};
