#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

ENUM(MobileMenuAction, Settings, Chat, Thinking, Shop)

// Opens one of the screens that lie over the game.
class MobileMenuButton : public Component, public PressHandler {
    COMPONENT(MobileMenuButton, Component)
public:
    MobileMenuAction GetAction() const { return _action; }

protected:
    void OnClick(const PointerEvent&) override;

private:
    MobileMenuAction _action = MobileMenuAction::Settings;
};
