#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"

// While a player thinks, the journal covers the game, and the player stands still.
class PlayerThinking : public Component {
    COMPONENT(PlayerThinking, Component)
public:
    static inline SessionStatic<bool> IsThinking{false};
    static inline Static<Event<>> OnThinking; // the player begins to think

    static void ToggleThinking(bool to);
    static void ToggleThinkingFromUI(); // does nothing during a pause, and for the dead

protected:
    void OnEnable() override;
    void OnDisable() override;
};
