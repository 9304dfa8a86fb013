#pragma once
#include "engine/scene/Component.h"

namespace GameFramework {

// Shows one of its object's children, by index. An index that no child has hides all.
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
