#include "modes/arena/RivalArenaMatch.h"
#include "GameFramework/Chance.h"
#include "combat/ExplosionInfo.h"
#include "combat/ExplosionManager.h"
#include "combat/ProjectileManager.h"
#include "core/GameInfo.h"
#include "core/GameRules.h"
#include "core/Server.h"
#include "engine/math/Math.h"
#include "engine/navigation/NavMesh.h"
#include "engine/net/Network.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Template.h"
#include "engine/scene/Time.h"
#include "engine/ui/ScreenRect.h"
#include "frontend/MainMenuManager.h"
#include "frontend/PauseManager.h"
#include "hud/HudCanvases.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "modes/arena/ArenaHudView.h"
#include "modes/arena/DurorOzudiMode.h"
#include "modes/arena/RivalArenaBot.h"
#include "modes/arena/RivalArenaRecord.h"
#include "player/InputBlock.h"
#include "player/Player.h"
#include "player/PlayerBuffManager.h"
#include "player/PlayerHands.h"
#include "player/PlayerInventory.h"
#include "player/PlayerVitals.h"
#include "texts/LocalizationManager.h"
#include "world/IslandManager.h"

FIELDS(RivalArenaMatch, _weapons, _bomb, _bot, _blueSpawn, _redSpawn, _gunPlaces, _net, _patrol, _ground,
       _hud, _preparationSeconds, _fightSeconds, _roundEndSeconds, _choiceSeconds, _lowestPlace)

static constexpr int FullArmor = 50, Mates = 2, Opponents = 3;
static constexpr float ArmorShare = 0.35f;                  // the share of a hit that armor takes
static constexpr float Shoulders = 1.4f, BesideGuns = 2.8f; // metres, at the start
static const Quat LyingOnItsSide = Quat::Euler(0, 90, 0) * Quat::Euler(0, 0, 90);

static const char* const Nicknames[] = {
    "追风的阿杰", "晚风", "小北不迷路", "一只橘猫", "海边阿航", "路过的咸鱼", "七月",     "大鱼小虾",
    "青柠汽水",   "老陈", "林间听雨",   "小周同学", "阿泽",     "星河",       "向阳而生", "木木"};

static InputBlock inArena(&RivalArenaMatch::BlocksInput);

// ---- What others ask

bool RivalArenaMatch::BlocksInput() {
    if (!DurorOzudiMode::Active) return false;
    return !Instance || (Instance->_state != Phase::Preparation && Instance->_state != Phase::Fighting);
}

bool RivalArenaMatch::Fighting() const { return _state == Phase::Fighting && !PauseManager::IsPaused; }

bool RivalArenaMatch::PlayerAlive() const {
    return Player::LocalPlayer && Player::LocalPlayer->Vitals()->IsAlive();
}

bool RivalArenaMatch::IsPlayersChoice() const {
    return _state == Phase::Preparation && _remaining > _preparationSeconds - _choiceSeconds;
}

int RivalArenaMatch::Alive(Team team) const {
    auto bots = std::ranges::count_if(_bots, [team](const Ref<RivalArenaBot>& bot) {
        return bot && bot->GetTeam() == team && bot->IsAlive();
    });
    return static_cast<int>(bots) + (team == Blue && PlayerAlive());
}

Vec3 RivalArenaMatch::PatrolPoint(Team team, int route) const {
    size_t count = _patrol.size(), start = team == Red ? count / 2 : 0;
    return _patrol[(start + static_cast<size_t>(route)) % count]->Position();
}

// ---- Rounds

void RivalArenaMatch::OnCreate() {
    Instance = this;
    ExplosionManager::OnServerExplode->Add(this, &RivalArenaMatch::OnExplosion);
}

// Hides the money, the hunger and the like, which the arena doesn't have. The hint for gamepads takes the journal's
// place, because the score covers its own. All of it comes back with the next session, which has a new HUD.
static void AdaptScreen() {
    Object* screen = HudCanvases::Main();
    if (!screen) return;
    for (const char* part :
         {"Money", "Vitals/Fullness", "Touch controls/Shop Button", "Touch controls/Journal Button"})
        screen->FindBelow(part)->SetActive(false);
    const ScreenRect& free = ScreenRect::Of(*screen->FindBelow("Touch controls/Journal Button"));
    ScreenRect::Of(*screen->FindBelow("Touch controls/Button chooser")).SetPosition(free.Position());
}

Routine RivalArenaMatch::Run() {
    if (!DurorOzudiMode::Active) co_return; // the scene was opened without a match, to look at it
    RivalArenaRecord::Load();
    _nicknames.assign(std::begin(Nicknames), std::end(Nicknames));
    for (size_t i = _nicknames.size() - 1; i > 0; i--)
        std::swap(_nicknames[i], _nicknames[static_cast<size_t>(Chance->Int(0, static_cast<int>(i) + 1))]);
    co_await Until([] { return !!Player::LocalPlayer; });
    AdaptScreen();
    auto isReady = [this] {
        return !MainMenuManager::IsInMenu && !IslandManager::IsLoading && _ground->IsReady();
    };
    co_await Until(isReady);
    StartRound();
}

Routine RivalArenaMatch::StartRound() {
    _state = Phase::Loading;
    _remaining = _preparationSeconds; // the clock shows what comes next
    _net->SetActive(true);
    for (const Ref<RivalArenaBot>& bot : _bots) Destroy(&bot->object);
    _bots.clear();
    Attackable::Opponents->clear();
    Ref<Player> player = *Player::LocalPlayer; // a Ref, because the player may leave while this waits
    if (player && !PlayerAlive()) {
        Server::Instance->RespawnPlayer(player, _blueSpawn->Position(), Quat());
        auto isBack = [this] { return PlayerAlive() && Player::LocalPlayer->Transform()->IsActive(); };
        co_await Until(isBack);
    }
    if (!player) co_return;
    player->Inventory()->ServerDropAll(player->Position(), Quat());
    co_await NextFrame{};
    if (!player) co_return;
    for (const Ref<Item>& item : std::vector(*ItemManager::Items))
        if (!item->IsStopping()) Network::Despawn(&item->object);
    co_await NextFrame{};
    if (!player) co_return;
    ResetPlayer();
    CreateBots();
    LayOutWeapons();
    co_await Seconds{0.5f}; // until the first weapon is in the player's hands
    _round++;
    _state = Phase::Preparation;
}

void RivalArenaMatch::ResetPlayer() {
    Player& player = **Player::LocalPlayer;
    player.Inventory()->ServerSetSyncedCurSlot(-1);
    ProjectileManager::Instance->Clear();
    PlayerBuffManager::Instance()->ClearAllBuffs();
    player.Vitals()->ServerResetVitals();
    _playerArmor = FullArmor;
    _countedDeath = false;
    Server::Instance->TeleportPlayer(&player, _blueSpawn->Position(), _blueSpawn->Euler().y);
    const Item* gun = _weapons.front()->Get<Item>();
    player.Hands()->PrepareForPurchasedItem(gun->ID());
    ItemManager::SpawnNewItem(gun, player.Position(), Quat(), &player);
    player.Inventory()->UpdateHeldItem();
}

void RivalArenaMatch::CreateBots() {
    for (int i = 0; i < Mates + Opponents; i++) {
        Team team = i < Mates ? Blue : Red;
        int index = team == Blue ? i : i - Mates;
        const Object& spawn = team == Blue ? *_blueSpawn : *_redSpawn;
        // The player's mates stand to both sides, where they hide neither the view nor the guns on the ground.
        Vec3 place = team == Blue
                         ? Vec3::Right * (static_cast<float>(index * 2 - 1) * BesideGuns)
                         : Vec3::Right * (static_cast<float>(index - 1) * Shoulders) + spawn.Forward();
        place += spawn.Position() - Vec3::Up; // from a player's middle to a bot's feet
        auto* bot = Instantiate(_bot, place, spawn.Rotation(), &object)->Get<RivalArenaBot>();
        bot->Initialize(*this, team, index, _nicknames[static_cast<size_t>(i)]);
        _bots.push_back(bot);
        if (team == Red) Attackable::Opponents->push_back(bot);
    }
}

// Both teams get the same weapons in the same order, on the wall before their eyes.
void RivalArenaMatch::LayOutWeapons() {
    std::vector<Template*> row = _weapons;
    for (size_t i = row.size() - 1; i > 0; i--)
        std::swap(row[i], row[static_cast<size_t>(Chance->Int(0, static_cast<int>(i) + 1))]);
    auto layOut = [](const Template& kind, Vec3 middle, float beside, Quat rotation) {
        ItemManager::SpawnNewItem(kind.Get<Item>(), middle + Vec3::Right * beside, rotation);
    };
    for (const Ref<Object>& wall : _gunPlaces)
        for (size_t i = 0; i < row.size(); i++) {
            float beside = static_cast<float>(i) - static_cast<float>(row.size() - 1) / 2;
            layOut(*row[i], wall->Position(), beside * 1.2f, LyingOnItsSide);
        }
    for (const Ref<Object>& spawn : {_blueSpawn, _redSpawn}) {
        Vec3 feet = spawn->Position() - Vec3::Up * 0.5f - spawn->Forward() * 0.4f;
        for (float side : {-4.8f, 4.8f}) layOut(*_bomb, feet, side, Quat());
    }
}

void RivalArenaMatch::OnFrame() {
    UpdateRound();
    if (DurorOzudiMode::Active) GameRules::Current->Truce = !Fighting();
}

void RivalArenaMatch::UpdateRound() {
    if (PauseManager::IsPaused || MainMenuManager::IsInMenu) return;
    if (_state == Phase::Loading || _state == Phase::MatchEnd) return;
    _remaining -= Time::Delta();
    if (_state == Phase::Fighting)
        UpdateFight();
    else if (_remaining > 0)
        return;
    else if (_state == Phase::RoundEnd)
        StartRound();
    else {
        _state = Phase::Fighting;
        _remaining = _fightSeconds;
        _net->SetActive(false);
    }
}

void RivalArenaMatch::UpdateFight() {
    if (PlayerAlive() && Player::LocalPlayer->Position().y < _lowestPlace)
        DamagePlayer(10000, LocalizationManager::Text("ArenaFall"), {}, {});
    if (!PlayerAlive() && !std::exchange(_countedDeath, true)) {
        _deaths++;
        RivalArenaRecord::Current->deaths++;
        RivalArenaRecord::Flush();
    }
    int blue = Alive(Blue), red = Alive(Red);
    if (blue == 0 || red == 0)
        EndRound(red > 0 ? Red : Blue);
    else if (_remaining <= 0)
        EndRound(blue == red ? Nobody : blue > red ? Blue : Red);
}

void RivalArenaMatch::EndRound(Team winner) {
    _winner = winner;
    if (winner != Nobody) _scores[winner]++;
    _state = Phase::RoundEnd;
    _remaining = _roundEndSeconds;
    if (winner != Nobody && _scores[winner] >= WinningScore) EndMatch();
}

void RivalArenaMatch::EndMatch() {
    _state = Phase::MatchEnd;
    RivalArenaRecord::Current->matches++;
    if (_winner == Blue) RivalArenaRecord::Current->wins++;
    RivalArenaRecord::Flush();
}

void RivalArenaMatch::Replay() {
    if (_state != Phase::MatchEnd) return;
    _round = _kills = _deaths = _scores[Blue] = _scores[Red] = 0;
    StartRound();
}

// ---- Harm

int RivalArenaMatch::Absorb(int& armor, int damage) {
    int absorbed = std::min(armor, ToInt(RoundHalfEven(static_cast<float>(damage) * ArmorShare)));
    armor -= absorbed;
    return std::max(damage - absorbed, 1);
}

void RivalArenaMatch::DamagePlayer(int amount, const std::string& attacker, Vec3 point, Vec3 direction) {
    if (!Fighting() || !PlayerAlive()) return;
    Player& player = **Player::LocalPlayer;
    PlayerVitals& vitals = *player.Vitals();
    int before = vitals.Health();
    vitals.TakeDamage(Absorb(_playerArmor, amount), {}, true);
    int lost = before - vitals.Health();
    if (lost > 0)
        vitals.ObserverHit(nullptr, point == Vec3() ? player.Position() : point, direction, lost,
                           DamageType::Penetration);
    if (!vitals.IsAlive()) _hud->ShowKill(attacker, Red, LocalizationManager::Text("ArenaYou"));
}

void RivalArenaMatch::BotKilled(const RivalArenaBot& bot, const std::string& killer, bool byPlayer) {
    _hud->ShowKill(killer, bot.GetTeam() == Blue ? Red : Blue, bot.DisplayName());
    if (!byPlayer) return;
    _kills++;
    RivalArenaRecord::Current->kills++;
    RivalArenaRecord::Flush();
}

// The player's explosions don't hurt the blue bots.
void RivalArenaMatch::OnExplosion(Vec3 center, const ExplosionInfo& info, Player* attacker) {
    if (!Fighting()) return;
    bool byPlayer = attacker && attacker == *Player::LocalPlayer;
    const std::string& name = LocalizationManager::Text(byPlayer ? "ArenaYou" : "ArenaBlast");
    for (const Ref<RivalArenaBot>& bot : _bots) {
        if ((byPlayer && bot->GetTeam() == Blue) || Distance(center, bot->Eye()) > info.DamageRadius)
            continue;
        if (!Physics::Linecast(center, bot->Eye(), GameInfo::Instance->LevelLayer))
            bot->TakeDamage(info.Damage, name, byPlayer);
    }
}
