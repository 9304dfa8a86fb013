#include "effects/DecalManager.h"
#include "GameFramework/Chance.h"
#include "GameFramework/Setter.h"
#include "engine/core/Log.h"
#include "engine/graphics/DecalRenderer.h"
#include "engine/scene/Tween.h"

FIELDS(DecalManager::DecalInfo, Name, Picture, Amount)
FIELDS(DecalManager, _decals)

static constexpr float DistanceToSurface = 0.006f;

void DecalManager::OnCreate() {
    Setter::SetSingleInstance(_instance, this);
    for (const DecalInfo& info : _decals) {
        auto [pool, isNew] = _pools.try_emplace(info.Name);
        if (!isNew) LogError("Two decals are named {}", info.Name);
        for (int i = 0; isNew && i < info.Amount; i++) {
            Object* decal = Object::Create(info.Name, &object);
            decal->SetActive(false);
            decal->Add<DecalRenderer>()->SetMaterial(info.Picture);
            pool->second.push_back(decal);
        }
    }
}

void DecalManager::SpawnDecal(std::string_view decalName, Vec3 pos, Vec3 normal, float scale,
                              float scaleTime) {
    if (!_instance || _hideDecals) return;
    auto found = _instance->_pools.find(decalName);
    if (found == _instance->_pools.end() || found->second.empty()) return;
    Object* decal = found->second.Next();
    Quat turn = Quat::AngleAxis(Chance->Float(0, 360), Vec3::Forward);
    decal->SetPose(pos + normal * DistanceToSurface, Quat::Look(normal) * turn);
    decal->SetLocalScale({});
    decal->SetActive(true);
    Tween::Cancel(decal);
    Tween::Scale(decal, Vec3::One * scale, scaleTime).Ease(Ease::OutQuint);
}

void DecalManager::ClearDecals() {
    if (!_instance) return;
    for (auto& [name, pool] : _instance->_pools)
        for (const Ref<Object>& decal : pool) decal->SetActive(false);
}

void DecalManager::ToggleDecals(bool to) {
    _hideDecals = !to;
    if (!to) ClearDecals();
}

void DecalManager::ToggleBlood(bool to) {
    UseBlood = to;
    if (!to) ClearDecals();
}
