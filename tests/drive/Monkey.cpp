#include "drive/Monkey.h"
#include "core/GameInfo.h"
#include "core/PlayerManager.h"
#include "devtools/GMCommandCatalog.h"
#include "drive/Screen.h"
#include "drive/State.h"
#include "economy/MoneyManager.h"
#include "engine/core/Log.h"
#include "engine/input/Key.h"
#include "engine/net/Network.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Time.h"
#include "engine/ui/Canvas.h"
#include "items/Interactable.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerInventory.h"
#include "player/PlayerVitals.h"
#include <set>

// clang-format off
static constexpr const char* PlayKeys[] = {
    "w", "w", "w", "a", "s", "d", "space", "leftShift", "leftCtrl", "e", "e", "g", "f", "r", "c", "t", "b", "z", "x",
    "q", "v", "1", "2", "3", "4", "5", "tab", "enter", "escape", "delete"};
static constexpr const char* PadControls[] = {
    "leftStick/up", "leftStick/down", "leftStick/left", "leftStick/right", "rightStick/up", "rightStick/left",
    "leftStickPress", "leftTrigger", "leftShoulder", "rightStickPress", "rightTrigger", "rightShoulder",
    "buttonSouth", "buttonEast", "buttonWest", "buttonNorth", "dpad/up", "dpad/down", "dpad/left", "dpad/right",
    "select", "start"};
static constexpr const char* OddTexts[] = {
    "a", " ", "/", "/spawn crab", "../../local", "con", "<b><color=red>", "{0} {}", "%s%n", "-1", "99999999999999999999",
    "鱼鱼鱼鱼鱼鱼鱼鱼", "🐟", "\xff\xfe", "e\u0301\u202e",
    "so much that nobody would ever want to read it, and on and on and on and on and on and on and on and on"};
// clang-format on
static constexpr float FarthestPlace = 10000;
static constexpr double LongestWait = 120;

std::string Monkey::Next() {
    if (!_plan.empty()) {
        std::string line = std::move(_plan.front());
        _plan.pop_front();
        return line;
    }
    if (_random.Chance(0.3f)) return Anywhere();
    if (IsMenuOpen()) return InMenu();
    if (!Player::LocalPlayer) return Anywhere();
    return Network::IsServer() && _random.Chance(0.2f) ? AsHost() : InPlay();
}

// ---- What it does where

std::string Monkey::InMenu() {
    int whim = _random.Int(0, 100);
    if (whim < 1) return "join"; // rarely, because joining takes long and usually finds no host
    if (whim < 9) return Format("world Monkey{}", _random.Int(1, 4));
    return Touch();
}

std::string Monkey::InPlay() {
    int whim = _random.Int(0, 20);
    if (whim < 1) return "key escape 0.1";
    if (whim < 2) return Format("wait {}", Number(0, 5));
    if (whim < 4) return GoToSomething();
    if (whim < 6) return PressPad();
    if (whim < 9) return Touch();
    if (whim < 13) return Format("look {} {}", Number(-120, 120), Number(-50, 50));
    return PressKey();
}

std::string Monkey::AsHost() {
    int whim = _random.Int(0, 12);
    if (whim < 1) return Format("hurt {}", _random.Int(-50, 120));
    if (whim < 2) return Format("board {}", _random.Int(0, 6));
    if (whim < 3) return Format("skin {}", _random.Int(0, 9));
    if (whim < 4) return Format("visit Island{}", _random.Int(1, 6));
    if (whim < 5) return Format("thing {} {}", Thing(), Number(0, 4));
    if (whim < 8) return TakeSomething();
    return DeveloperCommand();
}

std::string Monkey::Anywhere() {
    switch (_random.Int(0, 10)) {
    case 0:
        return Format("type \"{}\"", Any(OddTexts));
    case 1:
        return Format("key {} {}", Key(static_cast<size_t>(_random.Int(4, Key::Count))).Name(),
                      Number(0, 0.3f));
    case 2:
        return Format("hold {}", Any(PlayKeys));
    case 3:
        return Format("drag {} {} {}", Pixel(), Pixel(), Number(0, 1));
    case 4:
        return Format("tap {}", Pixel());
    case 5:
        return PressPad();
    case 6:
        return PressKey();
    default:
        return Touch();
    }
}

// ---- What it does

std::string Monkey::Touch() {
    auto controls = Screen::Controls();
    if (controls.empty()) return Format("tap {}", Pixel());
    const auto *choice = &Any(controls), *other = &Any(controls);
    // Prefers the control that was used less.
    if (_touched[other->first] < _touched[choice->first]) choice = other;
    const auto& [name, pixel] = *choice;
    _touched[name]++;
    // Leaves the world less often than other controls are used.
    if (name == "MainMenuButton" && _random.Chance(0.8f)) return "key escape 0.1";
    return Format("tap {} {} # {}", pixel.x, pixel.y, name);
}

std::string Monkey::PressKey() { return Format("key {} {}", Any(PlayKeys), Number(0, 1.5f)); }

std::string Monkey::PressPad() {
    std::string line = "pad";
    for (int i = _random.Int(1, 4); i > 0; i--) line += Format(" {}", Any(PadControls));
    return Format("{} {}", line, Number(0, 1));
}

// Visits a random thing that can be used, and looks at it.
std::string Monkey::GoToSomething() {
    auto things = Scenes::FindAll<Interactable>();
    if (things.empty()) return PressKey();
    const Object* thing = &Any(things)->object;
    // Drive finds things by name, so the name must lead to this one.
    while (thing && Scenes::FindObject(thing->Name()) != thing) thing = thing->Parent();
    if (!thing || !thing->GetScene()) return PressKey();
    return Format("visit {} \"{}\" {}", thing->GetScene()->Name(), thing->Name(), Number(0.5f, 1.5f));
}

// Most things do something only in the hands, where chance alone seldom brings them.
std::string Monkey::TakeSomething() {
    std::string thing = Thing();
    _plan = {Format("follow {}", thing), "key e 0.3", "follow"};
    return Format("thing {} 1.5", thing);
}

std::string Monkey::DeveloperCommand() {
    const GMCommandCatalog::Entry& entry = Any(GMCommandCatalog::All());
    std::string line = Format("command \"/{}", entry.CommandKey);
    if (entry.Mode != ArgMode::None) line += Format(" {}", Thing());
    if (entry.Mode == ArgMode::SlotsItemAndSkin) line += Format(" {}", _random.Int(0, 9));
    return line + "\"";
}

std::string Monkey::Number(float min, float max) { return Format("{0:0.##}", _random.Float(min, max)); }

std::string Monkey::Pixel() {
    Vec2 size = Canvas::ScreenSize();
    return Format("{} {}", _random.Int(0, static_cast<int>(size.x)),
                  _random.Int(0, static_cast<int>(size.y)));
}

std::string Monkey::Thing() { return GameInfo::ToSpawnKey(Any(GameInfo::GetAllSpawnables())->object.Name()); }

// ---- What can't be

static bool IsSomewhere(Vec3 place) { return place.Length() < FarthestPlace; } // false for NaN, too

// On the host, what is in a pocket is there once, and belongs to somebody.
static void CheckPockets() {
    std::set<const Item*> stored;
    for (const Ref<Player>& player : *PlayerManager::Players)
        for (int slot = 0; slot < player->Inventory()->GetTotalSlots(); slot++) {
            const Item* item = player->Inventory()->GetItem(slot);
            if (!item) continue;
            if (!stored.insert(item).second) LogError("{} is in two slots", item->object.Name());
            if (item->SyncedHolder() != player)
                LogError("{} is in a slot of somebody who doesn't have it", item->object.Name());
        }
    for (const Ref<Item>& item : *ItemManager::Items)
        if (item && item->IsInInventory() && !stored.contains(&*item))
            LogError("{} is in no slot, and nobody can see it", item->object.Name());
}

void Monkey::Check() {
    if (Network::IsServer()) CheckPockets();
    if (MoneyManager::Money() < 0) LogError("There is less than no money: {}", MoneyManager::Money());
    for (const Ref<Item>& item : *ItemManager::Items)
        if (item && !IsSomewhere(item->object.Position())) LogError("{} is nowhere", item->object.Name());
    for (const Ref<Player>& player : *PlayerManager::Players) {
        const PlayerVitals& vitals = *player->Vitals();
        if (!IsSomewhere(player->Position())) LogError("A player is nowhere");
        // Only the player's own game knows of the buffs that raise the limit.
        if (vitals.Health() < 0 || (player->IsOwner() && vitals.Health() > vitals.MaxHealth()))
            LogError("A player's health is {} of {}", vitals.Health(), vitals.MaxHealth());
    }
    const Player* player = *Player::LocalPlayer;
    if (IsMenuOpen() || (player && !player->BlockInputs())) _freeSince = Time::Real();
    if (Time::Real() - _freeSince < LongestWait) return;
    LogError("For {} seconds nothing could be done", LongestWait);
    _freeSince = Time::Real();
}
