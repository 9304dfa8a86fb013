#pragma once
#include "engine/scene/Component.h"

namespace GameFramework {

// Sets itself up once: when it is created, or before that when somebody who has just made it, still inactive, calls Init.
class CommonBaseComponent : public Component {
    COMPONENT(CommonBaseComponent, Component)
public:
    void Init();

protected:
    virtual void OnInit() = 0;
    void OnCreate() override { Init(); }

private:
    bool _isInitialized = false;
};

} // namespace GameFramework
