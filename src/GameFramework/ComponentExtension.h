#pragma once

class Component;
class Object;
class ScreenRect;
class ScrollView;

namespace GameFramework {

class ComponentExtension {
public:
    static void SetActive(const Component* component, bool active); // its object; nothing for none
    static void ResetTransform(Object& object);
    static void ResetRectTransform(ScreenRect& rect);
    static void Clear(Object& parent); // destroys all children
    // A copy of it there; none of none.
    static Object* Instant(const Object* source, Object* parent);
    static void SetLayerRecursively(Object* object, int newLayer);
    // All other children are deactivated.
    static void ActiveChild(Object* parent, int index);
    // Less than that is hidden below the view, of something larger than it.
    static bool ArriveBottom(const ScrollView& view, float offBottomDis);
};

} // namespace GameFramework
