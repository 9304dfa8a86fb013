#pragma once
#include "engine/input/DesktopTouch.h"
#include "engine/scene/Component.h"

class MobileJoystick;
class MobileLookArea;

// Finds the place on the screen that a key or the mouse has to touch, among the controls below its object.
class DesktopTargets : public Component, public TouchTargets {
    COMPONENT(DesktopTargets, Component)
public:
    bool IsFreeView(Vec2 point) override;
    bool Find(std::string_view name, Vec2& point) override;

protected:
    void OnCreate() override { DesktopTouch::SetTargets(this); }

private:
    bool FindFreeView(Vec2& point) const;

    Ref<MobileLookArea> _lookArea;
    Ref<MobileJoystick> _joystick;
};
