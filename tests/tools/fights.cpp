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
#include "support/Fighter.h"
#include "support/GameWorld.h"
#include "world/Island.h"
#include "world/IslandManager.h"
#include "world/SpawnManager.h"
#include <cstdio>
#include <cstdlib>

// Tests whether the fights against the bosses are fair: fights [BOSS] [COUNT] [GUN]. A scripted player fights each boss alone,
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

// The place where a player stands after landing the boss: near the shore, between the jetty and the island's middle.
Vec3 FindPlace() {
    Vec3 shore = *SpawnManager::PlayerSpawnPos, inland = Flat(*Island::IslandPos - shore).Normalized();
    for (float way = 12; way < 80; way += 2) {
        Hit here, there;
        bool isLand = Fighter::FindGround(shore + inland * way, here) &&
                      Fighter::FindGround(shore + inland * (way - 10), there);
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
    const char* otherGun = count > 3 ? words[3] : nullptr;
    std::puts("| boss | equipment | wins moving | wins standing | seconds of a won fight |\n"
              "|---|---|---|---|---|");
    for (Foe foe : Foes) {
        if (otherGun) foe.gun = otherGun;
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
