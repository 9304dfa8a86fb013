#pragma once
#include "creatures/Creature.h"

class Template;

// The fight of the session: there is one at a time, with a Boss or a Mini. Bosses report themselves when they come; each
// stays for so long, or until nobody is left who fights it. Stands in the scene "Game".
class BossManager : public NetComponent {
    COMPONENT(BossManager, NetComponent)
public:
    // ---- On every peer
    static inline SessionStatic<Ref<Creature>> Boss; // that is being fought; none: it is calm
    static int BossMaxHp();
    static bool IsImmortal();                                 // nothing hurts bosses now
    static inline SessionStatic<bool> BossAddTimeUsed{false}; // host: this one stays longer
    static float GetBossRemainingSeconds();
    static float StayLeft(); // 1 when it comes, 0 when it leaves
    // Its time is over, but it waits until who fights it alone has said whether it should stay longer for an ad.
    static bool IsHoldingBossClearForAddTimePop();

    static inline Static<Event<>> OnGlobalBossSpawn;
    static inline Static<Event<>> OnGlobalBossDeath;   // Boss is still there
    static inline Static<Event<>> OnGlobalBossDespawn; // alive
    static inline Static<Event<>> OnBossMaxHpChanged;
    static inline Static<Event<>> OnFastBossKill; // the boss died within seconds

    // More for each player beyond the first.
    static int GetBossMaxHp(int maxHp, float multiplier);
    static int GetBossDamage(int baseDamage, float multiplier = 0.2f);

    // ---- For bosses
    static void InitializeBossFight(Creature& creature);
    static bool IsInSecondPhase(); // it has lost half of its health
    static void BossExplosion(Vec3 pos, bool isFinalBoss = false);

    // ---- Host only; elsewhere these do nothing
    static void ToggleImmortal(bool to);
    // Throws up what a boss leaves behind: one trophy, and some meat for everybody.
    static void SpawnBossTrophy(const Template* trophy, const Template* meat, Vec3 pos);
    static void RemoveBoss(); // it leaves, alive
    // Keeps it longer, from now on if it was about to leave; each only once.
    static void AddBossStayTime(float seconds);

protected:
    void OnCreate() override;

private:
    static bool IsHost() { return Instance && Instance->IsServer(); }
    void TickUpdate();
    void OnPlayerCountChange();
    void UpdateBossMaxHp();

    void OnBossDeath();
    void OnBossRemoved();
    void ReceiveFastBoss() { OnFastBossKill(); }
    static void EndFight(std::string_view outro);
    void OnIsImmortalChange(const bool& previous, const bool& next, bool asServer);
    void OnBossMaxHpChange(const int& previous, const int& next, bool asServer);

    static inline Static<Ref<BossManager>> Instance;

    float _bossExplosionScreenShake = 1500;
    float _trophyVel = 15, _trophyAngVel = 5; // meat flies half as high

    Sync<int> _bossMaxHp{this, 0, 0, &BossManager::OnBossMaxHpChange};
    Sync<bool> _isImmortal{this, 1, false, &BossManager::OnIsImmortalChange};
    Sync<uint32_t> _bossSpawnTick{this, 2};
    ObserverCall<> ObserverFastBossAchievement{this, 0, &BossManager::ReceiveFastBoss};
};
