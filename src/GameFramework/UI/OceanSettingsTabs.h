#pragma once
#include "engine/scene/Component.h"

class Button;

// The tabs of a window. Each tab shows the page with the same index; the selected tab is blue.
class OceanSettingsTabs : public Component {
    COMPONENT(OceanSettingsTabs, Component)
protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void Show(const Ref<Button>& tab);
    void Step(int by);

    std::vector<Ref<Button>> _tabs;
    std::vector<Ref<Object>> _pages;
    Ref<Button> _shown;
};
