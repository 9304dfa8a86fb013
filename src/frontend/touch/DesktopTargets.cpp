#include "frontend/touch/DesktopTargets.h"
#include "GameFramework/UI/UIManager.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Graphic.h"
#include "frontend/touch/MobileJoystick.h"
#include "frontend/touch/MobileLookArea.h"
#include "player/Player.h"

FIELDS(DesktopTargets, _lookArea, _joystick)

// Places to drag the view from, in shares of the screen. A button may cover one of them; if all are covered, a window
// is open.
static constexpr Vec2 ViewPoints[] = {{0.5f, 0.5f}, {0.4f, 0.8f}, {0.6f, 0.8f}, {0.7f, 0.55f}};

// The player can't act, and there is something to choose, like where to begin anew after death.
static bool WantsAnswer() {
    Player* player = *Player::LocalPlayer;
    return player && player->BlockInputs() && Control::AnyWithinReach();
}

static bool IsOn(const Component* component, Vec2 point) {
    Graphic* graphic = component ? Pointer::HitTest(point) : nullptr;
    return graphic && graphic->object.IsPartOf(component->object);
}

// While a panel waits for an answer, the mouse is free to click on it, and drags the view like a finger. Otherwise the
// joystick's area turns the view as well, and so does any place where nothing else is.
bool DesktopTargets::IsFreeView(Vec2 point) {
    Vec2 onLookArea;
    if (WantsAnswer()) return false;
    return IsOn(_lookArea, point) || IsOn(_joystick, point) ||
           (!Pointer::HitTest(point) && FindFreeView(onLookArea));
}

bool DesktopTargets::FindFreeView(Vec2& point) const {
    for (Vec2 share : ViewPoints) {
        point = Canvas::ScreenSize() * share;
        if (IsOn(_lookArea, point)) return true;
    }
    return false;
}

static bool FindIn(const Object& screen, std::string_view name, Vec2& point) {
    for (Graphic* graphic : screen.AllInChildren<Graphic>(false)) {
        if (graphic->object.Name() != name || !graphic->TakesPointer()) continue;
        auto corners = graphic->GetRect().Corners();
        Vec3 middle = (corners[0] + corners[2]) / 2;
        point = {middle.x, middle.y};
        Graphic* hit = Pointer::HitTest(point);
        return hit && hit->object.IsPartOf(graphic->object);
    }
    return false;
}

bool DesktopTargets::Find(std::string_view name, Vec2& point) {
    if (name == "LookArea") return !WantsAnswer() && FindFreeView(point);
    const Component* window = GameFramework::UIManager::Front();
    return (window && FindIn(window->object, name, point)) || FindIn(object, name, point);
}
