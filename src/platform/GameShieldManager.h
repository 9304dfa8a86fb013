#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

// Spares players what costs real money until they have come farther than the title data "shieldLevel_Linux" says; without
// any, until the last island. Who publishes the game can also name a region or city where he may not sell, and the address
// of a service that says where the player is. Stands in the scene "Game".
class GameShieldManager : public Component {
    COMPONENT(GameShieldManager, Component)
public:
    static bool IsShield();
    // Asks the service at a safe address (see Http.h) whether the player is in that region or city.
    static void CheckIPLocation(const std::string& address, const std::string& city);
    // Whether the service has named it: {"status": "success", "regionName": "…", "city": "…"}
    static bool IsIn(const std::string& city, const std::string& answer);

    // The version label was tapped. The eleventh tap opens the console, and the shield is off from then on.
    static void OpenShield();

protected:
    void OnCreate() override;
    void OnStart() override { CheckIPLocation(_address, shieldCity); }

private:
    static inline Static<Ref<GameShieldManager>> _instance;

    std::string _address, shieldCity;
    bool IsLocalShield = false, isForceOpenShield = false;
    int openShieldCount = 0;
};
