#include "support/GameWorld.h"
#include "OwnPorts.h"
#include "core/ConnectionManager.h"
#include "engine/math/Math.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Time.h"
#include "engine/storage/DataFolder.h"
#include "player/Player.h"
#include "player/PlayerCamera.h"
#include <filesystem>
#include <unistd.h>

namespace fs = std::filesystem;

static std::vector<GameWorld*>& Worlds() {
    static std::vector<GameWorld*> worlds;
    return worlds;
}

GameWorld::DataFolderOfTest::DataFolderOfTest(std::string given)
    : path(std::move(given)), isOwn(path.empty()) {
    static int count = 0;
    if (isOwn)
        path = fs::temp_directory_path() / ("five-islands-" + std::to_string(getpid())) /
               std::to_string(count++);
}

GameWorld::DataFolderOfTest::~DataFolderOfTest() {
    if (isOwn) fs::remove_all(path);
}

GameWorld::GameWorld(std::string dataFolder) : _data(std::move(dataFolder)) {
    DataFolder::SetPath(_data.path);
    Worlds().push_back(this);
    Time::SetSteady(true);
    Scenes::LoadNow("Game", true);
    ConnectionManager::Instance->Port = OwnPorts();
    FrameLoop::Run(FrameSeconds);
}

GameWorld::~GameWorld() {
    Leave();
    std::erase(Worlds(), this);
}

void GameWorld::Host() {
    Enter();
    ConnectionManager::Instance->CreateOfflineLobby();
}

void GameWorld::Join() {
    Enter();
    ConnectionManager::Instance->JoinOfflineLobby();
}

void GameWorld::Leave() {
    Enter();
    if (ConnectionManager::Instance) ConnectionManager::Instance->LeaveTransport();
}

void GameWorld::RunFrames() {
    for (GameWorld* world : Worlds()) {
        world->Enter();
        FrameLoop::Run(FrameSeconds);
    }
}

bool GameWorld::Until(const std::function<bool()>& condition, float seconds) {
    for (float passed = 0; passed < seconds; passed += FrameSeconds) {
        Enter();
        if (condition()) return true;
        RunFrames();
    }
    Enter();
    return condition();
}

bool GameWorld::IsPlaying() { return *Player::LocalPlayer; }

void GameWorld::Run(float seconds) {
    Until([] { return false; }, seconds);
}

void GameWorld::LookAt(Vec3 place) {
    Enter();
    const Player& player = **Player::LocalPlayer;
    Vec3 way = Quat::Look(place - player.Eyes().position).ToEuler(), view = player.Eyes().rotation.ToEuler();
    player.Camera()->AddTouchLook({DeltaAngle(view.y, way.y), DeltaAngle(way.x, view.x)});
    Run(0.2f);
}
