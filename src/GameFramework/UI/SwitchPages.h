#pragma once
#include "engine/scene/Component.h"

// Shows one of several pages; buttons turn them, round and round.
class SwitchPages : public Component {
    COMPONENT(SwitchPages, Component)
public:
    void SwitchPage(bool next);

protected:
    void OnCreate() override;

private:
    std::vector<Ref<Object>> pages;
    int _currentPageIndex = 0;
};
