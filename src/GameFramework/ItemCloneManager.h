#pragma once
#include "engine/core/Ref.h"
#include <vector>

class Object;

// Copies of a template object in a list on the screen, or wherever else they stand under one parent.
class ItemCloneManager {
public:
    // Active, at the parent's origin. Without a parent it stands alone, with a warning.
    static Object* CreateItem(const Object* original, Object* parent);
    static void ClearChildren(Object* parent);
    static void ClearList(std::vector<Ref<Object>>& list);
};
