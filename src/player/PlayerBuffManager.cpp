#include "player/PlayerBuffManager.h"
#include "core/GameRules.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "player/Player.h"
#include "player/PlayerVitals.h"
#include <algorithm>

FIELDS(PlayerBuffManager)

static int Scaled(int value, float factor) {
    return ToInt(RoundHalfEven(static_cast<float>(value) * factor));
}

const PlayerBuffManager::ActiveBuff* PlayerBuffManager::Find(PlayerBuffType type) const {
    auto found = std::ranges::find(_buffs, type, &ActiveBuff::type);
    return found == _buffs.end() ? nullptr : &*found;
}

void PlayerBuffManager::ApplyBuff(PlayerBuffType type, float durationSeconds, float value) {
    if (!GameRules::Current->Buffs) return;
    ActiveBuff buff{type, Time::Now() + std::max(durationSeconds, 0.0f), value};
    auto old = std::ranges::find(_buffs, type, &ActiveBuff::type);
    if (old == _buffs.end())
        _buffs.push_back(buff);
    else
        *old = {type, std::max(old->endTime, buff.endTime), value};
    OnBuffsChanged();
}

void PlayerBuffManager::ClearAllBuffs() {
    if (_buffs.empty()) return;
    _buffs.clear();
    OnBuffsChanged();
}

void PlayerBuffManager::OnFrame() {
    if (std::erase_if(_buffs, [](const ActiveBuff& buff) { return Time::Now() >= buff.endTime; }))
        OnBuffsChanged();
    Regenerate();
}

void PlayerBuffManager::Regenerate() {
    const ActiveBuff* regen = Find(PlayerBuffType::HealthRegen);
    if (!regen) _regenAccum = 0;
    const Player* player = *Player::LocalPlayer;
    if (!regen || !player || !player->Vitals()->IsAlive()) return;
    _regenAccum += Time::Delta();
    int amount = std::max(Scaled(1, regen->value), 0);
    for (; _regenAccum >= 1; _regenAccum--) player->Vitals()->Heal(amount);
}

// ---- What they are worth

float PlayerBuffManager::GetBuffValue(PlayerBuffType type, float defaultValue) const {
    const ActiveBuff* buff = Find(type);
    return buff ? buff->value : defaultValue;
}

float PlayerBuffManager::GetRemainingSeconds(PlayerBuffType type) const {
    const ActiveBuff* buff = Find(type);
    return buff ? static_cast<float>(std::max(buff->endTime - Time::Now(), 0.0)) : 0;
}

int PlayerBuffManager::GetOutgoingDamage(int baseDamage) const {
    return baseDamage > 0 ? Scaled(baseDamage, std::max(GetBuffValue(PlayerBuffType::DamageBoost, 1), 1.0f))
                          : baseDamage;
}

int PlayerBuffManager::GetMaxHealth(int baseMaxHealth) const {
    return std::max(Scaled(baseMaxHealth, 1 + GetBuffValue(PlayerBuffType::MaxHealthBoost, 0)), 1);
}
