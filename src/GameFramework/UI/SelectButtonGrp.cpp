#include "GameFramework/UI/SelectButtonGrp.h"
#include "engine/ui/Control.h"
#include "engine/ui/Picture.h"

FIELDS(SelectButtonGrp, DefaultSelectButton, SelectColor)

static void SetColor(const Ref<Button>& button, Color color) {
    auto* image = button ? button->Get<Picture>() : nullptr;
    if (image) image->SetColor(color);
}

void SelectButtonGrp::OnStart() {
    for (Button* button : object.AllInChildren<Button>())
        button->OnClicked.Add(this, [this, button = Ref(button)] { SetSelect(button); });
    SetSelect(DefaultSelectButton);
}

void SelectButtonGrp::SetSelect(Ref<Button> button) {
    if (button == NowSelectButton) return;
    SetColor(NowSelectButton, Color::White);
    SetColor(button, SelectColor);
    NowSelectButton = button;
}
