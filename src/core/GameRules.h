#pragma once
#include "engine/core/World.h"
#include <string_view>

// What a session allows. A mode sets its rules when it begins one; the story's, which stand here, return by themselves
// when the session ends.
struct GameRules {
    // The one scene that the mode plays in. Empty: the story, with its islands, quests and first steps.
    std::string_view Scene;
    bool IsStory() const { return Scene.empty(); }

    bool Hunger = true;         // players get hungry, and heal while they are well fed
    bool Buffs = true;          // players can get buffs
    bool Revival = true;        // the dead decide when to come back; else the mode brings them back
    bool DeathCamOrbits = true; // the view of the dead circles their body; else it stays in place
    bool Ads = true;            // who plays alone is offered rewards for looking at ads
    bool Guests = true;         // others may join the host
    bool Truce = false;         // guns don't fire, and players lose no health

    static inline SessionStatic<GameRules> Current;
};
