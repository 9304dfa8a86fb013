#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

// Hides what costs real money, until the publisher sets the title data "shieldLevel_Linux" below the players' map
// level, which the game leaves at 0: to -1. Without that text, the level is 4. Players in a region or city where the
// publisher must not sell never see it; the publisher writes the place, and the address of a service that locates
// players, into the data file. Stands in the scene "Game".
class GameShieldManager : public Component {
    COMPONENT(GameShieldManager, Component)
public:
    static bool IsShield();
    // Asks the service at a safe address (see Http.h) whether the player is in that region or city.
    static void CheckIPLocation(const std::string& address, const std::string& city);
    // Returns true if the service's answer names that city: {"status": "success", "regionName": "…", "city": "…"}
    static bool IsIn(const std::string& city, const std::string& answer);

    // Called when the player taps the version label. The eleventh tap opens the ChannelSdkTestPanel. From then on,
    // nothing is hidden.
    static void OpenShield();

protected:
    void OnCreate() override { _instance = this; }
    void OnStart() override { CheckIPLocation(_address, shieldCity); }

private:
    static inline Static<Ref<GameShieldManager>> _instance;

    std::string _address, shieldCity;
    bool IsLocalShield = false, isForceOpenShield = false;
    int openShieldCount = 0;
};
