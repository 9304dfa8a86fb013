#include "GameFramework/UI/OptionsTextRepair.h"
#include "GameFramework/UI/OceanUI.h"
#include "engine/ui/Label.h"

static constexpr Color Plum{0.3f, 0.16f, 0.48f, 1};

void OptionsTextRepair::Apply(Object* panel) {
    if (!panel) return;
    for (Label* text : panel->AllInChildren<Label>()) {
        TextStyle style = text->Style();
        style.font = OceanUI::Font();
        style.bold = false;
        text->SetStyle(style);
        text->SetColor(Plum);
    }
}
