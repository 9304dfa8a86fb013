#include "items/Map.h"
#include "boat/RadarUI.h"
#include "engine/ui/Canvas.h"
#include "items/HeldUses.h"
#include "player/Player.h"

FIELDS(Map, _radar)

// On narrow screens, the buttons at the right would cover the paper.
Vec3 Map::HeldPos() const {
    static constexpr float Wide = 16.0f / 9, Shift = 0.4f; // metres for each missing screen height
    Vec2 screen = Canvas::ScreenSize();
    float missing = std::max(Wide - screen.x / screen.y, 0.0f);
    return Item::HeldPos() - Vec3::Right * (missing * Shift);
}

HeldUses Map::Uses() const { return {.whileHeld = "ZoomIn", .secondary = "ZoomOut"}; }

void Map::OnPickUp() {
    Item::OnPickUp();
    if (Holder() == Player::LocalPlayer) _radar->ToggleIsOn(true, IsInInventory());
}

void Map::OnDrop() {
    Item::OnDrop();
    _radar->ToggleIsOn(false, IsInInventory());
}

void Map::PrimaryInput(const InputContext&) { _radar->ToggleIsZoomingIn(true); }
void Map::PrimaryInputCancel(const InputContext&) { _radar->ToggleIsZoomingIn(false); }
void Map::SecondaryInput(const InputContext&) { _radar->ToggleIsZoomingOut(true); }
void Map::SecondaryInputCanceled(const InputContext&) { _radar->ToggleIsZoomingOut(false); }
