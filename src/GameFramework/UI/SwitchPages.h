#pragma once
#include "engine/scene/Component.h"

// Shows one of several pages. Two buttons turn the pages; after the last one comes the first.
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
