#include "drive/State.h"
#include "boat/Boat.h"
#include "boat/BoatManager.h"
#include "core/OnlineIslandManager.h"
#include "core/PlayerManager.h"
#include "core/Server.h"
#include "creatures/bosses/BossManager.h"
#include "drive/Screen.h"
#include "economy/MoneyManager.h"
#include "engine/graphics/Camera.h"
#include "engine/math/Math.h"
#include "engine/net/Network.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Time.h"
#include "fishing/Bait.h"
#include "fishing/FishingRod.h"
#include "frontend/MainMenuManager.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerHolding.h"
#include "player/PlayerInventory.h"
#include "player/PlayerVitals.h"

static constexpr float NearbyThings = 10;

static void WritePlace(JsonWriter& json, Vec3 position) {
    json.Key("pos");
    json.BeginList();
    for (float part : {position.x, position.y, position.z}) json.Float(part);
    json.EndList();
}

static void WriteName(JsonWriter& json, const Item* item) {
    if (item)
        json.Text(item->GetName());
    else
        json.Null();
}

static void WriteBait(JsonWriter& json, const Bait& bait) {
    json.Key("bait");
    json.BeginRecord();
    WritePlace(json, bait.object.Position());
    json.Key("line");
    json.Float(bait.LineLength());
    json.Key("wait"); // under water
    json.Float(bait.TimeUnderWater());
    json.Key("catch");
    WriteName(json, bait.ItemOnBait());
    json.EndRecord();
}

static void WritePlayer(JsonWriter& json, const Player& player) {
    json.BeginRecord();
    json.Key("id");
    json.UInt(player.SteamID());
    json.Key("local");
    json.Bool(player.IsOwner());
    json.Key("name");
    json.Text(player.SteamName());
    WritePlace(json, player.Position());
    Vec3 view = player.CamObject()->Euler();
    json.Key("yaw");
    json.Float(view.y);
    json.Key("pitch");
    json.Float(view.x);
    json.Key("health");
    json.Int(player.Vitals()->Health());
    json.Key("fullness");
    json.Int(player.Vitals()->Fullness());
    json.Key("slots");
    json.BeginList();
    for (int slot = 0; slot < player.Inventory()->GetTotalSlots(); slot++)
        WriteName(json, player.Inventory()->GetItem(slot));
    json.EndList();
    json.Key("held");
    WriteName(json, player.Holding()->HeldItem());
    if (const FishingRod* rod = FishingRod::HeldBy(player)) WriteBait(json, *rod->Bait());
    json.EndRecord();
}

static void WriteThings(JsonWriter& json, Vec3 from) {
    json.BeginList();
    for (const Ref<Item>& item : *ItemManager::Items) {
        if (!item || !item->object.IsActive() || Distance(item->object.Position(), from) > NearbyThings)
            continue;
        json.BeginRecord();
        json.Key("name");
        json.Text(item->GetName());
        WritePlace(json, item->object.Position());
        json.EndRecord();
    }
    json.EndList();
}

static void WriteBoat(JsonWriter& json, const Boat& boat) {
    json.BeginRecord();
    WritePlace(json, boat.VisualBoat()->Position());
    Vec3 turn = boat.VisualBoat()->Euler();
    json.Key("yaw");
    json.Float(turn.y);
    json.Key("roll"); // to the left
    json.Float(DeltaAngle(0, turn.z));
    json.Key("speed");
    json.Float(boat.Velocity().Length());
    json.Key("driven");
    json.Bool(boat.Driver());
    json.EndRecord();
}

static void WriteBoss(JsonWriter& json, const Creature& boss) {
    json.BeginRecord();
    WritePlace(json, boss.object.Position());
    json.Key("health");
    json.Int(boss.Hp());
    json.Key("stays"); // seconds
    json.Float(BossManager::GetBossRemainingSeconds());
    json.EndRecord();
}

bool IsMenuOpen() {
    Camera* camera = MainMenuManager::MenuCam();
    return camera && camera->object.IsActive() && !MainMenuManager::IsStartingGame;
}

std::string StateOfGame() {
    JsonWriter json;
    json.BeginRecord();
    json.Key("time");
    json.Double(Time::Now());
    json.Key("scenes");
    json.BeginList();
    for (Scene* scene : Scenes::Loaded()) json.Text(scene->Name());
    json.EndList();
    json.Key("menu");
    json.Bool(IsMenuOpen());
    if (Network::IsServer()) {
        json.Key("refused"); // requests; of fair players only reports that came too late
        json.UInt(Network::RefusedCalls());
    }
    if (Network::IsServer() && Server::Instance) {
        json.Key("gunsBought");
        json.Int(Server::Instance->GunsBought);
    }
    if (Network::IsClient() && OnlineIslandManager::Instance) {
        json.Key("island");
        json.UInt(OnlineIslandManager::CurIsland());
        json.Key("money");
        json.Int(MoneyManager::Money());
    }
    if (BoatManager::Boat) {
        json.Key("boat");
        WriteBoat(json, **BoatManager::Boat);
    }
    if (BossManager::Boss) {
        json.Key("boss");
        WriteBoss(json, **BossManager::Boss);
    }
    json.Key("players");
    json.BeginList();
    for (const Ref<Player>& player : *PlayerManager::Players) WritePlayer(json, *player);
    json.EndList();
    if (Player::LocalPlayer) {
        json.Key("things"); // that lie nearby
        WriteThings(json, Player::LocalPlayer->Position());
    }
    json.Key("texts");
    json.BeginList();
    for (const std::string& text : Screen::Texts()) json.Text(text);
    json.EndList();
    json.EndRecord();
    return json.Take();
}
