#pragma once
#include "engine/scene/Component.h"

// Tells the player when there is a newer version of the game: the title data "version_hykb" holds the lowest one that may
// still be used, the newest, and the page to get it from, like "1.2|1.4|https://…". Stands in the scene "Game".
class VersionManager : public Component {
    COMPONENT(VersionManager, Component)
public:
    // Versions are two to four numbers, like 1.2.0; 1.2 is lower than that. False when either text is none.
    static bool IsNewer(std::string_view version, std::string_view than);

protected:
    void OnCreate() override;

private:
    static void OfferUpdate();
};
