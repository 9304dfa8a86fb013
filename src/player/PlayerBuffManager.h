#pragma once
#include "GameFramework/MonoSingleton.h"
#include "engine/core/Event.h"
#include "engine/data/Value.h"

// The meaning of `value` for each type: share of the maximum health that is added; health a second; unused; unused;
// factor; unused.
ENUM(PlayerBuffType, MaxHealthBoost, HealthRegen, QuickSale, AimAssist, DamageBoost, Invincibility)

// Buffs of this device's player, which last for a while. They only work on the host, which keeps everybody's health: so
// offer them only to somebody who plays alone.
//     PlayerBuffManager::Instance()->ApplyBuff(PlayerBuffType::HealthRegen, 60, 2);
class PlayerBuffManager : public GameFramework::MonoSingleton<PlayerBuffManager> {
    COMPONENT(PlayerBuffManager, GameFramework::MonoSingleton<PlayerBuffManager>)
public:
    Event<> OnBuffsChanged;

    // A buff that the player already has takes the new value, and ends at the later of both times.
    void ApplyBuff(PlayerBuffType type, float durationSeconds, float value);
    void ClearAllBuffs();

    bool HasBuff(PlayerBuffType type) const { return Find(type); }
    float GetBuffValue(PlayerBuffType type, float defaultValue) const;
    float GetRemainingSeconds(PlayerBuffType type) const;
    int GetOutgoingDamage(int baseDamage) const;
    int GetMaxHealth(int baseMaxHealth) const;

protected:
    void OnFrame() override;

private:
    struct ActiveBuff {
        PlayerBuffType type;
        double endTime;
        float value;
    };
    const ActiveBuff* Find(PlayerBuffType type) const;
    void Regenerate();

    std::vector<ActiveBuff> _buffs; // at most one of each type
    float _regenAccum = 0;          // seconds since the last regenerated health
};
