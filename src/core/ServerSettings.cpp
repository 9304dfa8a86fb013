#include "core/ServerSettings.h"
#include "core/SaveManager.h"
#include "engine/core/Format.h"
#include "engine/net/Network.h"
#include "engine/storage/Secret.h"

FIELDS(ServerSettings)

static constexpr struct {
    float health, damage;
} Multipliers[] = {{0.75f, 0.5f}, {1, 1}, {1.25f, 1.25f}}; // by difficulty

void ServerSettings::OnCreate() {
    Instance = this;
    SaveSource::OnWriteWorld->Add(this, &ServerSettings::WriteWorld);
}

void ServerSettings::OnServerStart() {
    SetDifficulty(SaveManager::CurServerSave ? SaveManager::CurServerSave->Difficulty
                                             : ::Difficulty::Default);
    OnDifficultyChange(_difficulty, _difficulty, true); // no event comes for the field's default
    _useFriendlyFire = !SaveManager::CurServerSave || SaveManager::CurServerSave->FriendlyFire;
    if (!SaveManager::CurServerSave) {
        _worldId = _worldKey = "";
        return;
    }
    // New worlds have neither yet, nor do worlds of older versions.
    for (std::string* secret : {&SaveManager::CurServerSave->Id, &SaveManager::CurServerSave->Key})
        if (secret->empty()) *secret = MakeSecret();
    _worldId = SaveManager::CurServerSave->Id;
    _worldKey = PublicKeyOf(SaveManager::CurServerSave->Key);
    _sessionId = MakeSecret();
}

// A false host could show the true one what it hears from a guest, but the guest has joined another port.
std::string ServerSettings::Address() {
    return Format("{} {} ", Instance->_sessionId.Get(), Network::Port());
}

std::string ServerSettings::SealForHost(const std::string& secret) {
    return secret.empty() ? "" : SealFor(WorldKey(), Address() + secret);
}

std::string ServerSettings::OpenAsHost(const std::string& sealed) {
    if (!SaveManager::CurServerSave) return {};
    std::string text = OpenSealed(SaveManager::CurServerSave->Key, sealed);
    std::string address = Address();
    return text.starts_with(address) ? text.substr(address.size()) : "";
}

void ServerSettings::WriteWorld(ServerSaveObject& world) {
    world.Difficulty = Difficulty;
    world.FriendlyFire = _useFriendlyFire;
}

void ServerSettings::OnClientStart() {
    if (!IsServer()) OnDifficultyChange(_difficulty, _difficulty, false);
}

void ServerSettings::OnDifficultyChange(uint8_t, uint8_t next, bool) {
    Difficulty = static_cast<::Difficulty>(next);
    if (next >= std::size(Multipliers)) return; // can come from a damaged save
    HealthMultiplier = Multipliers[next].health;
    DamageMultiplier = Multipliers[next].damage;
}

void ServerSettings::SetDifficulty(::Difficulty difficulty) {
    if (IsServer()) _difficulty = static_cast<uint8_t>(difficulty);
}

void ServerSettings::ToggleFriendlyFire(bool to) {
    if (IsServer()) _useFriendlyFire = to;
}

void ServerSettings::ToggleOneShot() {
    if (IsServer()) _useOneShot = !_useOneShot;
}
