#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"

struct InputContext;

// A player who thinks sees his journal in place of the game, and stands still.
class PlayerThinking : public Component {
    COMPONENT(PlayerThinking, Component)
public:
    static inline SessionStatic<bool> IsThinking{false};
    static inline Static<Event<>> OnThinking; // he begins to

    static void ToggleThinking(bool to);
    static void ToggleThinkingFromUI(); // not from behind the pause screen, nor among the dead

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnMove(const InputContext& input);

    bool _isScrolling = false; // until the stick has come back
};
