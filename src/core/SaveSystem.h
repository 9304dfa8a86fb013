#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/data/Json.h"

// The files that saves are in: the profile Saves/local.txt and a world in each Saves/NAME.txt, each with a backup that
// takes its place when it can't be read. Writing doesn't wait for the disk.
class SaveSystem {
public:
    static constexpr const char* StoryFolder = "Saves";
    // Where the profile is: other modes play with a copy.
    static inline Static<std::string> ProfileFolder{[] { return std::string(StoryFolder); }};
    // False when there is none, or none that can be read.
    static bool LoadLocal(Json& save);
    static void SaveLocal(std::string json);

    struct World {
        std::string name;
        Json save;
    };
    static std::vector<World> LoadAllServers();
    // `onStored` runs when the world is on the disk.
    static void SaveServer(const std::string& name, std::string json, std::function<void()> onStored = {});
    // A save couldn't be stored. Raised for the first failure in a row, and for each save that the player asked for.
    static inline Static<Event<>> OnRefused;
    static void DeleteServer(const std::string& name);
    // Whether a world can have that name: a file's, and not the profile's.
    static bool IsServerName(std::string_view name);
};
