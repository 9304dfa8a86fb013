#include "GameFramework/UI/OceanSettingsTabs.h"
#include "GameFramework/UI/OceanUI.h"
#include "GameFramework/UI/OceanUISprites.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

FIELDS(OceanSettingsTabs, _tabs, _pages)

void OceanSettingsTabs::OnStart() {
    for (const Ref<Button>& tab : _tabs) tab->OnClicked.Add(this, [this, tab] { Show(tab); });
    Show(_tabs.front());
}

void OceanSettingsTabs::Show(const Ref<Button>& shown) {
    for (size_t i = 0; i < _tabs.size(); i++) {
        bool isShown = _tabs[i] == shown;
        OceanUISprites::Apply(_tabs[i]->Get<Picture>(), isShown ? "blue" : "pale");
        _tabs[i]->object.GetInChildren<Label>()->SetColor(isShown ? Color::White : OceanUI::Ink);
        _pages[i]->SetActive(isShown);
    }
}
