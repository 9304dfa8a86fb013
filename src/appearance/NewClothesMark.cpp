#include "appearance/NewClothesMark.h"
#include "appearance/SkinManager.h"
#include "engine/ui/Graphic.h"

FIELDS(NewClothesMark, _part)

void NewClothesMark::OnLateFrame() {
    bool isNew = _part == ColoringPart::Skin ? SkinManager::HasUnseenClothing()
                                             : SkinManager::HasUnSeenSpecificClothing(_part);
    if (Get<Graphic>()->IsEnabled() != isNew) Get<Graphic>()->SetEnabled(isNew);
}
