#include "creatures/KillScoreCalculator.h"
#include "combat/Weapon.h"
#include "core/GameInfo.h"
#include "creatures/Creature.h"
#include "engine/math/Math.h"
#include "engine/physics/Physics.h"
#include "player/Player.h"
#include "player/PlayerHolding.h"
#include "player/PlayerMovement.h"
#include "player/PlayerSkills.h"
#include "player/PlayerVitals.h"
#include "texts/LocalizationManager.h"

using Texts = LocalizationManager;
using Bonuses = KillScoreCalculator::Bonuses;

static constexpr float LongshotDistance = 25, PointBlankDistance = 2, FlightHeight = 1.5f; // metres
static constexpr float KillstealShare = 0.3f; // share of the creature's health
static constexpr int OverKillHp = -70;
static constexpr size_t MinScoresForImpressiveKill = 5;

static void AddMultikill(Bonuses& bonuses) {
    int kills = PlayerSkills::Multikill();
    if (kills == 0) return;
    const std::string* names[] = {&Texts::DoubleKillLocalized(), &Texts::TripleKillLocalized(),
                                  &Texts::QuadraKillLocalized(), &Texts::PentaKillLocalized(),
                                  &Texts::MultikillLocalized()};
    auto last = static_cast<int>(std::size(names)) - 1;
    bonuses.push_back(
        {*names[std::min(kills - 1, last)], 1 + 0.5f * Clamp01(0.1f * static_cast<float>(kills))});
}

static void AddMelee(Bonuses& bonuses) { bonuses.push_back({Texts::MeleeLocalized(), 1.05f}); }

static void AddKillsteal(Bonuses& bonuses, const Creature& creature) {
    bool isNearlyDead =
        static_cast<float>(creature.Hp()) <= KillstealShare * static_cast<float>(creature.MaxHp());
    if (creature.LocalHitsTaken == 0 && isNearlyDead) bonuses.push_back({Texts::KillstealLocalized(), 1.3f});
}

static void AddSpin(Bonuses& bonuses) {
    if (PlayerSkills::RecentlyDid360()) bonuses.push_back({Texts::ThreeSixtyLocalized(), 1.5f});
}

static void AddScope(Bonuses& bonuses) {
    if (PlayerSkills::NoScope()) {
        bonuses.push_back({Texts::NoScopeLocalized(), 1.2f});
        if (PlayerSkills::RecentlyDid360()) KillScoreCalculator::On360NoScope();
    } else if (PlayerSkills::QuickScope())
        bonuses.push_back({Texts::QuickScopeLocalized(), 1.1f});
}

// Adds a bonus when the killer or the victim was in the air.
static void AddAerials(Bonuses& bonuses, Vec3 victim) {
    bool isFlying = !Player::LocalPlayer->Movement()->Grounded();
    bool victimFlies = !Physics::Raycast(victim, -Vec3::Up, FlightHeight, GameInfo::Instance->LevelLayer);
    if (isFlying && victimFlies)
        bonuses.push_back({Texts::DogfightLocalized(), 1.5f});
    else if (isFlying)
        bonuses.push_back({Texts::AerialLocalized(), 1.25f});
    else if (victimFlies)
        bonuses.push_back({Texts::FlyFishingLocalized(), 1.25f});
}

static void AddDistance(Bonuses& bonuses, Vec3 victim) {
    const Player& killer = **Player::LocalPlayer;
    if (Distance(victim, killer.Eyes().position) >= LongshotDistance)
        bonuses.push_back({Texts::LongshotLocalized(), 1.3f});
    if (Distance(victim, killer.Position()) < PointBlankDistance)
        bonuses.push_back({Texts::PointBlankLocalized(), 1.1f});
}

static void AddOverkill(Bonuses& bonuses, int hpLeft) {
    if (hpLeft < OverKillHp) bonuses.push_back({Texts::OverkillLocalized(), 1.25f});
}

static void AddLastBullet(Bonuses& bonuses) {
    const Weapon* gun = Player::LocalPlayer->Holding()->HeldGun();
    if (gun && gun->Ammo() == 0) bonuses.push_back({Texts::LastBulletLocalized(), 1.25f});
}

static void AddFinally(Bonuses& bonuses) {
    if (PlayerSkills::Finally()) bonuses.push_back({Texts::FinallyLocalized(), 1.1f});
}

// Adds the bonuses for shots, then the total.
static Bonuses Finish(Bonuses bonuses, bool isShot) {
    if (isShot && bonuses.empty()) {
        bonuses.push_back({Texts::NoobKillLocalized(), 1.01f});
        KillScoreCalculator::OnNoobKill();
    }
    if (bonuses.size() >= MinScoresForImpressiveKill) bonuses.push_back({Texts::ImpressiveLocalized(), 2});
    std::stable_sort(bonuses.begin(), bonuses.end(),
                     [](const Bonus& a, const Bonus& b) { return a.Worth > b.Worth; });
    return bonuses;
}

Bonuses KillScoreCalculator::GetMeleeBonuses(const Creature& creature) {
    Bonuses bonuses;
    if (creature.IsEndangered()) bonuses.push_back({Texts::EndangeredLocalized(), 1.25f});
    AddMultikill(bonuses);
    AddMelee(bonuses);
    AddKillsteal(bonuses, creature);
    AddSpin(bonuses);
    AddFinally(bonuses);
    return Finish(std::move(bonuses), false);
}

Bonuses KillScoreCalculator::GetRangedBonuses(const Creature& creature, Vec3 hitPoint, int damage) {
    Bonuses bonuses;
    Vec3 place = creature.object.Position();
    if (creature.IsEndangered()) bonuses.push_back({Texts::EndangeredLocalized(), 1.25f});
    AddMultikill(bonuses);
    AddSpin(bonuses);
    AddScope(bonuses);
    AddDistance(bonuses, place);
    if (creature.IsHeadHit(hitPoint)) bonuses.push_back({Texts::HeadshotLocalized(), 1.25f});
    AddAerials(bonuses, place);
    if (creature.Hp() >= creature.MaxHp() && damage >= creature.Hp())
        bonuses.push_back({Texts::OneShotOneKillLocalized(), 1.25f});
    if (!creature.IsBoss()) AddOverkill(bonuses, creature.Hp() - damage);
    AddLastBullet(bonuses);
    AddFinally(bonuses);
    AddKillsteal(bonuses, creature);
    return Finish(std::move(bonuses), true);
}

Bonuses KillScoreCalculator::GetMeleePlayerBonuses() {
    Bonuses bonuses;
    AddMultikill(bonuses);
    AddMelee(bonuses);
    AddSpin(bonuses);
    AddFinally(bonuses);
    return Finish(std::move(bonuses), false);
}

Bonuses KillScoreCalculator::GetRangedPlayerBonuses(const Player& hitPlayer, int damage) {
    Bonuses bonuses;
    AddMultikill(bonuses);
    AddSpin(bonuses);
    AddScope(bonuses);
    AddDistance(bonuses, hitPlayer.Position());
    AddAerials(bonuses, hitPlayer.Position());
    AddOverkill(bonuses, hitPlayer.Vitals()->Health() - damage);
    AddLastBullet(bonuses);
    AddFinally(bonuses);
    return Finish(std::move(bonuses), true);
}

Bonuses KillScoreCalculator::GetExplosionBonuses() { return {{Texts::ExplosionLocalized(), 1.5f}}; }

float KillScoreCalculator::GetMultiplier(const Bonuses& bonuses) {
    float product = 1;
    for (const Bonus& bonus : bonuses) product *= bonus.Worth;
    return product;
}
