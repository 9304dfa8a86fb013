#include "GameFramework/ObjectPoolManager.h"

FIELDS(ObjectPoolManager)

Object* ObjectPoolManager::GetObject(const std::string& name) {
    auto& waiting = _pool[name];
    while (!waiting.empty()) {
        Ref<Object> pooled = waiting.front();
        waiting.pop_front();
        if (!pooled) continue; // was destroyed with its scene
        pooled->SetPose({}, {});
        pooled->SetActive(true);
        return pooled;
    }
    return nullptr;
}

void ObjectPoolManager::ReleaseObject(Object* released) {
    released->SetActive(false);
    _pool[released->Name()].push_back(released);
}

void ObjectPoolManager::ClearPool(const std::string& name) {
    for (const Ref<Object>& pooled : _pool[name]) Destroy(pooled);
    _pool.erase(name);
}

void ObjectPoolManager::ClearAllPools() {
    while (!_pool.empty()) ClearPool(std::string(_pool.begin()->first));
}
