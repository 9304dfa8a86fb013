#include "GameFramework/Chance.h"
#include "core/GameInfo.h"
#include "core/OnlineIslandManager.h"
#include "creatures/bosses/BossManager.h"
#include "engine/core/Format.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Time.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerVitals.h"
#include "support/GameWorld.h"
#include "support/PadPlayer.h"
#include "world/Island.h"
#include "world/IslandManager.h"
#include "world/SpawnManager.h"
#include <cstdio>
#include <cstdlib>

// Tests whether the fights against the bosses are fair: fights [BOSS] [COUNT]. A scripted player fights each boss alone,
// with a gun that is sold on the boss's island. A player who moves and takes cover should win 5 to 9 of 10 fights, a
// player who stands still almost none. A won fight should take one to five minutes.

namespace {
struct Foe {
    int island;
    const char *boss, *gun;
};
constexpr Foe Foes[] = {{1, "spidercrab", "pistol"},       {2, "giantpiranha", "revolver"},
                        {3, "pufferfish", "shotgun"},      {4, "tuna", "submachinegun"},
                        {4, "albatross", "submachinegun"}, {5, "bowheadwhale", "rifle"},
                        {5, "mutatedwhale", "rifle"}};
constexpr float MostSeconds = 300;

bool FindGround(Vec3 place, Hit& ground) {
    constexpr float Sky = 100;
    ground = Physics::Raycast({place.x, Sky, place.z}, -Vec3::Up, 2 * Sky, GameInfo::Instance->LevelLayer,
                              Triggers::Ignore);
    return ground && ground.point.y > 0.3f;
}

class Fighter {
public:
    Fighter(Creature& boss, bool moves) : _boss(&boss), _moves(moves) {}

    void Act() { // once per frame
        Vec3 eyes = PadPlayer::Self().Eyes().position, goal = _boss->Rig()->WorldCenterOfMass();
        _seen = Lerp(_seen == Vec3() ? goal : _seen, goal, GameWorld::FrameSeconds / ReactionSeconds);
        _hands.LookAt(_seen, AimError);
        if (_moves && Time::Now() > _thinksAt) Think(PadPlayer::Self());
        _hands.Play(_way, Distance(eyes, goal) < GoodRange && !IsHidden(eyes, goal));
    }

private:
    static constexpr float ReactionSeconds = 0.1f;
    static constexpr double ThinkSeconds = 0.25;
    static constexpr Vec2 AimError{1.5f, 1.5f}; // degrees
    static constexpr float GoodRange = 22;      // metres; from farther away most shots would miss
    static constexpr float FavouriteDistance = 12, Berth = 5, FastAttack = 8;
    static constexpr int HurtHealth = 50;

    static bool IsHidden(Vec3 from, Vec3 to) {
        return !!Physics::Linecast(from, to, GameInfo::Instance->LevelLayer, Triggers::Ignore);
    }

    // Looks for the best place around the player.
    void Think(const Player& me) {
        _thinksAt = Time::Now() + ThinkSeconds;
        Vec3 toMe = (me.Position() - _boss->object.Position()).Normalized();
        bool isAttacked = Dot(_boss->Rig()->Velocity(), toMe) > FastAttack;
        bool wantsCover = PadPlayer::IsLoading() || isAttacked || me.Vitals()->Health() < HurtHealth;
        float best = -Physics::Unlimited;
        Vec3 old = _way;
        for (int turn = 0; turn < 360; turn += 30) {
            Vec3 way = Quat::AngleAxis(static_cast<float>(turn), Vec3::Up) * Vec3::Forward;
            for (float distance : {2.5f, 6.0f}) {
                float value = ValueOf(me.Position(), way * distance, wantsCover) + 2 * Dot(way, old);
                if (value <= best) continue;
                best = value;
                _way = way;
            }
        }
    }

    float ValueOf(Vec3 from, Vec3 way, bool wantsCover) const {
        Vec3 place = from + way, boss = _boss->Rig()->WorldCenterOfMass();
        Hit ground;
        if (!FindGround(place, ground) || std::abs(ground.point.y - from.y) > way.Length()) return -100;
        if (IsHidden(from, place)) return -50;
        float value = Chance->Float01() - std::abs(Flat(boss - place).Length() - FavouriteDistance);
        if (wantsCover && IsHidden(boss, place)) value += 8;
        Vec3 charge = Flat(_boss->Rig()->Velocity());
        if (Dot(charge, from - boss) <= 0 || charge.Length() < 2) return value;
        // Sideways, out of the boss's way.
        Vec3 aside = ProjectOnPlane(Flat(place - boss), charge.Normalized());
        return value + 2 * std::min(aside.Length(), Berth);
    }

    PadPlayer _hands;
    Ref<Creature> _boss;
    bool _moves;
    Vec3 _seen, _way;
    double _thinksAt = 0;
};

// The place where a player stands after landing the boss: near the shore, between the jetty and the island's middle.
Vec3 FindPlace() {
    Vec3 shore = *SpawnManager::PlayerSpawnPos, inland = Flat(*Island::IslandPos - shore).Normalized();
    for (float way = 12; way < 80; way += 2) {
        Hit here, there;
        bool isLand =
            FindGround(shore + inland * way, here) && FindGround(shore + inland * (way - 10), there);
        if (isLand && here.normal.y > 0.9f && std::abs(here.point.y - there.point.y) < 1.5f)
            return here.point;
    }
    return shore;
}

struct Outcome {
    bool isWon;
    float seconds;
};

Outcome Fight(const Foe& foe, bool moves, int number) {
    GameWorld game;
    game.Host();
    game.Until(GameWorld::IsPlaying);
    *Chance = Random(static_cast<uint64_t>(number));
    OnlineIslandManager::TpToSpecificIsland(static_cast<uint8_t>(foe.island - 1));
    std::string scene = Format("Island{0}", foe.island);
    game.Until([&] {
        return Scenes::Find(scene) && !IslandManager::IsLoading &&
               Distance(Player::LocalPlayer->Position(), SpawnManager::PlayerSpawnPos) < 3;
    });
    game.Run(1);

    Player& me = **Player::LocalPlayer;
    Vec3 place = FindPlace(), toShore = Flat(*SpawnManager::PlayerSpawnPos - place).Normalized();
    me.LocalTeleport(place + Vec3::Up, 0, false);
    Item* gun = ItemManager::SpawnNewItem(GameInfo::GetSpawnable(foe.gun), place + Vec3::Up, Quat());
    game.Run(0.5f);
    gun->PickUp(&me, true, true);
    game.Run(0.5f);
    bool flies = std::string_view(foe.boss) == "albatross";
    Vec3 from = place + toShore * 10 + Vec3::Up * (flies ? 30.0f : 2.0f);
    Item* boss = ItemManager::SpawnNewItem(GameInfo::GetSpawnable(foe.boss), from, Quat());
    game.Run(GameWorld::FrameSeconds);

    Fighter fighter(*boss->Get<Creature>(), moves);
    double start = Time::Now();
    bool isWon = false;
    BossManager::OnGlobalBossDeath->Add(&me, [&] { isWon = true; });
    auto isOver = [&] {
        if (!BossManager::Boss || !me.Vitals()->IsAlive()) return true;
        fighter.Act();
        return false;
    };
    game.Until(isOver, MostSeconds);
    return {isWon, static_cast<float>(Time::Now() - start)};
}
} // namespace

int main(int count, char** words) {
    std::string only = count > 1 ? words[1] : "";
    int fights = count > 2 ? std::atoi(words[2]) : 10;
    std::puts("| boss | equipment | wins moving | wins standing | seconds of a won fight |\n"
              "|---|---|---|---|---|");
    for (const Foe& foe : Foes) {
        if (!only.empty() && only != foe.boss) continue;
        int wins[2] = {};
        float seconds = 0; // of the fights that were won
        for (int i = 0; i < 2 * fights; i++) {
            bool stands = i >= fights;
            Outcome outcome = Fight(foe, !stands, i);
            wins[stands] += outcome.isWon;
            if (outcome.isWon && !stands) seconds += outcome.seconds;
        }
        std::printf("| %s | %s | %d of %d | %d of %d | %.0f |\n", foe.boss, foe.gun, wins[0], fights, wins[1],
                    fights, seconds / static_cast<float>(std::max(wins[0], 1)));
        std::fflush(stdout);
    }
}
