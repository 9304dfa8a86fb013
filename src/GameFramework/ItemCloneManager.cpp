#include "GameFramework/ItemCloneManager.h"
#include "engine/core/Log.h"
#include "engine/scene/Template.h"

Object* ItemCloneManager::CreateItem(const Object* original, Object* parent) {
    if (!original) {
        LogWarning("传入的预制体为 null，无法实例化对象。");
        return nullptr;
    }
    if (!parent) LogWarning("传入的父对象为 null，item 将保持为独立对象。");
    Object* copy = Instantiate(original);
    if (parent) copy->SetParent(parent);
    copy->SetLocalPosition({});
    copy->SetLocalScale(Vec3::One);
    copy->SetActive(true);
    return copy;
}

void ItemCloneManager::ClearChildren(Object* parent) {
    if (!parent) return;
    for (Object* child : parent->Children()) Destroy(child);
}

void ItemCloneManager::ClearList(std::vector<Ref<Object>>& list) {
    for (const Ref<Object>& object : list) Destroy(object);
    list.clear();
}
