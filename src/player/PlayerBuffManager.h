#pragma once
#include "GameFramework/MonoSingleton.h"
#include "engine/core/Event.h"
#include "engine/data/Value.h"

// What `value` means: a share of the health to add; health a second; nothing; nothing; a factor; nothing.
ENUM(PlayerBuffType, MaxHealthBoost, HealthRegen, QuickSale, AimAssist, DamageBoost, Invincibility)

// Favours for this device's player that last for a while. They only help who hosts, for the host has everybody's health:
// offer them to who plays alone.
//     PlayerBuffManager::Instance()->ApplyBuff(PlayerBuffType::HealthRegen, 60, 2);
class PlayerBuffManager : public GameFramework::MonoSingleton<PlayerBuffManager> {
    COMPONENT(PlayerBuffManager, GameFramework::MonoSingleton<PlayerBuffManager>)
public:
    Event<> OnBuffsChanged;

    // One that is there already never ends sooner by this, and takes the new value.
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

    std::vector<ActiveBuff> _buffs; // one of a type
    float _regenAccum = 0;          // seconds that haven't healed yet
};
