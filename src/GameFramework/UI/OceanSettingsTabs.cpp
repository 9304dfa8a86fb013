#include "GameFramework/UI/OceanSettingsTabs.h"
#include "GameFramework/UI/OceanUI.h"
#include "engine/ui/Control.h"

FIELDS(OceanSettingsTabs, _tabs, _pages)

void OceanSettingsTabs::OnStart() {
    for (const Ref<Button>& tab : _tabs) tab->OnClicked.Add(this, [this, tab] { Show(tab); });
    Show(_tabs.front());
}

void OceanSettingsTabs::OnEnable() {
    if (_shown && !_shown->object.IsSwitchedOn()) Show(_tabs.front()); // the shown tab has been hidden
}

void OceanSettingsTabs::Show(const Ref<Button>& shown) {
    _shown = shown;
    for (size_t i = 0; i < _tabs.size(); i++) {
        bool isShown = _tabs[i] == shown;
        OceanUI::Highlight(*_tabs[i], isShown);
        _pages[i]->SetActive(isShown);
    }
}
