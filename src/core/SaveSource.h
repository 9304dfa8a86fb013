#pragma once
#include "core/SaveRecords.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"

// How each part of the game gets what it knows into the saves. It registers in OnCreate:
//
//     SaveSource::OnWriteWorld->Add(this, &MoneyManager::WriteWorld);
//     void MoneyManager::WriteWorld(ServerSaveObject& world) { world.Money = Money; }
//
// The record comes as it was last written or read, so whatever isn't there at the time loses nothing. Players write into
// world.PlayerRecord(SteamID()). A world's values are read from SaveManager::CurServerSave when its session starts.
struct SaveSource {
    static inline Static<Event<ServerSaveObject&>> OnWriteWorld; // on the host
    static inline Static<Event<LocalSaveObject&>> OnWriteProfile;
    // When the game has started, and whenever another profile takes its place.
    static inline Static<Event<const LocalSaveObject&>> OnProfileLoaded;
};
