#include "drive/State.h"
#include "core/OnlineIslandManager.h"
#include "core/PlayerManager.h"
#include "drive/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/net/Network.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Time.h"
#include "frontend/MainMenuManager.h"
#include "player/Player.h"

static void WritePlayer(JsonWriter& json, const Player& player) {
    json.BeginRecord();
    json.Key("id");
    json.UInt(player.SteamID());
    json.Key("local");
    json.Bool(player.IsOwner());
    json.Key("pos");
    json.BeginList();
    Vec3 position = player.Position();
    for (float part : {position.x, position.y, position.z}) json.Float(part);
    json.EndList();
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
    if (Network::IsClient() && OnlineIslandManager::Instance) {
        json.Key("island");
        json.UInt(OnlineIslandManager::CurIsland());
    }
    json.Key("players");
    json.BeginList();
    for (const Ref<Player>& player : *PlayerManager::Players) WritePlayer(json, *player);
    json.EndList();
    json.Key("texts");
    json.BeginList();
    for (const std::string& text : Screen::Texts()) json.Text(text);
    json.EndList();
    json.EndRecord();
    return json.Take();
}
