#pragma once
#include "engine/core/World.h"
#include <string_view>

// What a session allows. A mode sets its rules when it starts a session. When the session ends, the story's rules,
// which are the defaults here, return by themselves.
struct GameRules {
    // The one scene that the mode plays in. Empty for the story, which has islands, quests and first steps.
    std::string_view Scene;
    bool IsStory() const { return Scene.empty(); }

    bool Hunger = true;         // players get hungry, and heal while they are well fed
    bool Buffs = true;          // players can get buffs
    bool Revival = true;        // dead players decide when to come back; otherwise the mode revives them
    bool DeathCamOrbits = true; // the camera circles a dead player's body; otherwise it stays in place
    bool Ads = true;            // a player who plays alone can watch ads for rewards
    bool Guests = true;         // others may join the host
    bool Truce = false;         // guns don't fire, fuses aren't lit, and players lose no health

    static inline SessionStatic<GameRules> Current;
};
