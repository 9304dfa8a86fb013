#pragma once

class Component;
class Object;
class ScreenRect;
class ScrollView;

namespace GameFramework {

class ComponentExtension {
public:
    // Activates or deactivates the component's object. Does nothing for none.
    static void SetActive(const Component* component, bool active);
    static void ResetTransform(Object& object);
    static void ResetRectTransform(ScreenRect& rect);
    static void Clear(Object& parent); // destroys all children
    // Makes a copy of `source` below `parent`; none if there is no source.
    static Object* Instant(const Object* source, Object* parent);
    static void SetLayerRecursively(Object* object, int newLayer);
    // Activates that child and deactivates all others.
    static void ActiveChild(Object* parent, int index);
    // Whether the list is scrolled to its end, or less than `offBottomDis` away from it. False if all of it is in view.
    static bool ArriveBottom(const ScrollView& view, float offBottomDis);
};

} // namespace GameFramework
