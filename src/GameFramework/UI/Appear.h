#pragma once
#include "engine/scene/Tween.h"

class CanvasGroup;

// Lets parts of the screen appear and disappear. Ends the part's other tweens first, except in Shrink.
class Appear {
public:
    static Tween PopUp(Object* object, float seconds = 0.25f); // grows from nothing to its size
    static void Shrink(Object* object, float seconds = 0.25f); // shrinks, then deactivates the object
    static Tween Fade(const Ref<CanvasGroup>& group, float alpha, float seconds = 0.5f);
};
