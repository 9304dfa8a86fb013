#include "frontend/WorldRows.h"
#include "core/ConnectionManager.h"
#include "core/SaveManager.h"
#include "core/ServerSettings.h"
#include "engine/core/Format.h"
#include "texts/LocalizationManager.h"

FIELDS(WorldRow, _isNew)
FIELDS(DifficultyRow)
FIELDS(MultiplayerModeRow, _requiresRestart)
FIELDS(FriendlyFireRow)

std::vector<std::string> WorldRow::Choices() const {
    std::vector<std::string> names;
    for (int i = 0; i < Count; i++)
        names.push_back(LocalizationManager::Text(Format("Option {} {}", _option, i)));
    return names;
}

ServerSaveObject& WorldRow::World() const {
    return _isNew || !SaveManager::CurServerSave ? *NewWorld : **SaveManager::CurServerSave;
}

void WorldRow::Choose(int index) {
    Write(World(), index);
    if (!_isNew) SaveManager::StoreServer();
}

void DifficultyRow::Write(ServerSaveObject& world, int choice) {
    world.Difficulty = static_cast<Difficulty>(choice);
    if (&world != &*NewWorld && ServerSettings::Instance)
        ServerSettings::Instance->SetDifficulty(world.Difficulty);
}

void MultiplayerModeRow::OnCreate() {
    WorldRow::OnCreate();
    if (_requiresRestart)
        ConnectionManager::OnConnecting->Add(this, [this] { _requiresRestart->SetActive(false); });
}

void MultiplayerModeRow::Write(ServerSaveObject& world, int choice) {
    if (_requiresRestart) _requiresRestart->SetActive(true);
    world.UseSteam = choice > 0;
    world.IsPublic = choice > 1;
}

bool FriendlyFireRow::IsOn() const { return ServerSettings::UseFriendlyFire(); }
void FriendlyFireRow::Switch(bool on) { ServerSettings::Instance->ToggleFriendlyFire(on); }
