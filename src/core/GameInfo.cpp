#include "core/GameInfo.h"
#include "engine/net/Network.h"
#include "engine/scene/Template.h"
#include "engine/scene/Time.h"
#include <limits>

FIELDS(GameInfo, PlayerTemplate, ClientTemplate, ServerTemplate, LevelLayer)

void GameInfo::OnCreate() {
    Instance = this;
    FixedTimeMultiplier = static_cast<float>(Time::StepRate());
    TickMulti = static_cast<float>(Time::StepRate()) / static_cast<float>(Network::TickRate());
}

void GameInfo::GenerateSeed() { Seed = Random->Int(0, std::numeric_limits<int>::max()); }
