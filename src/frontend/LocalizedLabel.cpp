#include "frontend/LocalizedLabel.h"
#include "engine/ui/Label.h"

FIELDS(LocalizedLabel, _text)

void LocalizedLabel::OnCreate() {
    if (auto* label = Get<Label>()) label->SetText(_text.Text());
}
