#pragma once
#include "engine/animation/AnimatorStates.h"
#include "engine/animation/Puppet.h"

// Animates an object by states that change with what the game tells: SetFloat("Height", 12), SetTrigger("Diving").
// Names that its states don't ask for, the empty one too, do nothing.
class Animator : public Component {
    COMPONENT(Animator, Component)
public:
    static constexpr int LateOrder = Puppet::LateOrder;

    void SetFloat(std::string_view name, float value) { Set(name, value, false); }
    void SetBool(std::string_view name, bool value) { Set(name, value, false); }
    // Holds until a transition has used it.
    void SetTrigger(std::string_view name) { Set(name, 1, true); }

    std::string_view State();

    // Back to the first state and to parameters of 0; looks anew for the parts that it moves.
    void Rebind();
    // Moves on by some seconds and poses everything at once; each frame does it when the component runs.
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
