#include "effects/EffectStage.h"
#include "engine/core/Log.h"
#include "engine/graphics/ParticleSystem.h"

FIELDS(EffectStage)

static constexpr float NoDirection = 1e-10f; // squared length; shorter directions count as none
// Later requests are dropped, because the effect would come too late.
static constexpr size_t MostWaiting = 30;

void EffectStage::OnCreate() {
    for (Object* child : object.Children())
        if (!_effects.emplace(child->Name(), Effect{child->Get<ParticleSystem>(), child->LocalRotation(), {}})
                 .second)
            LogError("{} has two effects named {}", object.Name(), child->Name());
}

void EffectStage::Show(std::string_view effect, Vec3 position, Vec3 direction) {
    if (effect.empty()) return;
    auto found = _effects.find(effect);
    if (found == _effects.end()) {
        // Once, because the name may come from another peer.
        if (!std::exchange(_hasWarned, true)) LogWarning("Could not find {} in {}", effect, object.Name());
        return;
    }
    if (found->second.wanted.size() >= MostWaiting) return;
    Quat rotation = direction.SqrLength() > NoDirection ? Quat::Look(direction) : found->second.rotation;
    found->second.wanted.push_back({position, rotation});
}

void EffectStage::OnLateFrame() {
    for (auto& [name, effect] : _effects) {
        if (effect.wanted.empty()) continue;
        effect.system->object.SetPose(effect.wanted.front().position, effect.wanted.front().rotation);
        effect.system->Play();
        effect.wanted.erase(effect.wanted.begin());
    }
}
