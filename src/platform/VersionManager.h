#pragma once
#include "engine/scene/Component.h"

// Tells the player if there is a newer version of the game. The title data "version_hykb" has three parts: the oldest
// version that may still be used, the newest version, and the page to get it from: "1.2|1.4|https://…". Stands in the
// scene "Game".
class VersionManager : public Component {
    COMPONENT(VersionManager, Component)
public:
    // A version has two to four numbers. 1.2 is older than 1.2.0. Returns false if one of the texts isn't a version.
    static bool IsNewer(std::string_view version, std::string_view than);

protected:
    void OnCreate() override;

private:
    static void OfferUpdate();
};
