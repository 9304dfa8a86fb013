#pragma once
#include "engine/animation/AnimatorStates.h"
#include "engine/animation/Puppet.h"

// Animates an object by states, which change with parameters that the game sets: SetFloat("Height", 12),
// SetTrigger("Diving"). A parameter that no transition uses does nothing.
class Animator : public Component {
    COMPONENT(Animator, Component)
public:
    static constexpr int LateOrder = Puppet::LateOrder;

    void SetFloat(std::string_view name, float value) { Set(name, value, false); }
    void SetBool(std::string_view name, bool value) { Set(name, value, false); }
    // The trigger stays set until a transition has used it.
    void SetTrigger(std::string_view name) { Set(name, 1, true); }

    std::string_view State();

    // Goes back to the first state, sets all parameters to 0, and searches the object's parts anew.
    void Rebind();
    // Moves on by some seconds and poses the object at once. While the component runs, each frame does this.
    void Evaluate(float seconds);

protected:
    void OnStart() override { Prepare(); }
    void OnLateFrame() override;

private:
    struct Parameter {
        float value = 0;
        bool isTrigger = false;
    };

    bool Prepare();
    void Set(std::string_view name, float value, bool isTrigger);
    void ChangeState();
    bool Holds(const AnimatorStates::Transition& transition) const;
    void UseTriggers(const AnimatorStates::Transition& transition);

    AnimatorStates* _states = nullptr;

    Puppet _puppet;
    size_t _state = 0;
    std::vector<Parameter> _parameters;
};
