#include "hud/HudSlot.h"
#include "hud/InventoryMeshIcon.h"

FIELDS(HudSlot, _picture)

void HudSlot::OnCreate() { _icon = InventoryMeshIcon::Create(*_picture); }
