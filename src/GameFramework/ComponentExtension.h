#pragma once

class Component;
class Object;

namespace GameFramework {

class ComponentExtension {
public:
    static void SetActive(const Component* component, bool active); // its object; nothing for none
    static void ResetTransform(Object& object);
    static void Clear(Object& parent); // destroys all children
    static void SetLayerRecursively(Object* object, int newLayer);
    // All other children are deactivated.
    static void ActiveChild(Object* parent, int index);
};

} // namespace GameFramework
