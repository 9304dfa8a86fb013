#include "items/Map.h"
#include "boat/RadarUI.h"
#include "items/HeldUses.h"
#include "player/Player.h"

FIELDS(Map, _radar)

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
