#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

// One visit to the cottage. During the visit, the menu and the world behind it are switched off.
class PlacementMenuSession : public Component {
    COMPONENT(PlacementMenuSession, Component)
public:
    static inline Static<Ref<PlacementMenuSession>> Instance;

    void Return();

protected:
    void OnCreate() override;

private:
    Routine Enter();
    void SuspendMenu();
    void RestoreMenu();

    std::vector<Ref<Object>> _suspendedRoots;
    bool _isThere = false;
};
