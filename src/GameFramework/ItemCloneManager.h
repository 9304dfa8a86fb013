#pragma once
#include "engine/core/Ref.h"
#include <vector>

class Object;

// Copies of a template object, as children of one parent, for example in a list on the screen.
class ItemCloneManager {
public:
    // The copy is active and stands at the parent's origin. Without a parent it has none, and the log warns.
    static Object* CreateItem(const Object* original, Object* parent);
    static void ClearChildren(Object* parent);
    static void ClearList(std::vector<Ref<Object>>& list);
};
