#pragma once
#include "engine/scene/Component.h"

namespace GameFramework {

// Shows one of its object's children, by number; none with a number that none has.
class StateWidget : public Component {
    COMPONENT(StateWidget, Component)
public:
    int state() const { return m_State; }
    void SetState(int state);
    int stateCount() const { return static_cast<int>(object.Children().size()); }

protected:
    void OnCreate() override { SetState(m_State); }

private:
    int m_State = 0;
};

} // namespace GameFramework
