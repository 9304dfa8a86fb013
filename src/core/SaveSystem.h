#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/data/Json.h"

// Reads and writes the save files: the profile in Saves/local.txt and each world in Saves/NAME.txt. Each file has a
// backup that is read when the file itself is damaged. Writing doesn't wait for the disk.
class SaveSystem {
public:
    static constexpr const char* StoryFolder = "Saves";
    // The profile's folder. Other modes play with a copy of the profile.
    static inline Static<std::string> ProfileFolder{[] { return std::string(StoryFolder); }};
    // Returns false when there is no readable profile.
    static bool LoadLocal(Json& save);
    static void SaveLocal(std::string json);

    struct World {
        std::string name;
        Json save;
    };
    static std::vector<World> LoadAllServers();
    // Runs `onStored` when the world is on the disk.
    static void SaveServer(const std::string& name, std::string json, std::function<void()> onStored = {});
    // A save couldn't be stored. Always raised for a save with `onStored`, which the player waits for, and every few
    // minutes for others.
    static inline Static<Event<>> OnRefused;
    // The save that the player waits for is kept if it was refused, as the disk may soon have room for it.
    static bool HasRefusedSave();
    static void StoreRefusedSave();
    static void DeleteServer(const std::string& name);
    // Whether the name can be a world's: a valid file name that isn't the profile's.
    static bool IsServerName(std::string_view name);
};
