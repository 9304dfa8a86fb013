#pragma once
#include "core/SaveRecords.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"

// How each part of the game adds its data to the saves. It registers in OnCreate:
//
//     SaveSource::OnWriteWorld->Add(this, &MoneyManager::WriteWorld);
//     void MoneyManager::WriteWorld(ServerSaveObject& world) { world.Money = Money; }
//
// The record still holds the values last written or read, so a part of the game that isn't loaded loses nothing.
// Players write into world.PlayerRecord(SteamID()). When a session starts, a world's values are read from
// SaveManager::CurServerSave.
struct SaveSource {
    static inline Static<Event<ServerSaveObject&>> OnWriteWorld; // on the host
    static inline Static<Event<LocalSaveObject&>> OnWriteProfile;
    // Raised when the game has started, and whenever another profile is loaded.
    static inline Static<Event<const LocalSaveObject&>> OnProfileLoaded;
};
