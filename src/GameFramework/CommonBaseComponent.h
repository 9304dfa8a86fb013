#pragma once
#include "engine/scene/Component.h"

namespace GameFramework {

// Calls OnInit once: at creation, or earlier if the code that makes the object, still inactive, calls Init.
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
