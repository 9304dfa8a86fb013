#include "engine/animation/Animator.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"

FIELDS(Animator, _states)

bool Animator::Prepare() {
    if (_puppet.IsBound() || !_states) return _states;
    std::vector<AnimationClip*> clips;
    for (const AnimatorStates::State& state : _states->states) clips.push_back(state.clip);
    _puppet.Bind(object, clips);
    _parameters.assign(_states->parameters.size(), {});
    _state = 0;
    _puppet.Start(clips[0]);
    return true;
}

void Animator::Rebind() {
    _puppet.Release();
    Prepare();
}

void Animator::Set(std::string_view name, float value, bool isTrigger) {
    if (!Prepare()) return;
    for (size_t i = 0; i < _parameters.size(); i++)
        if (_states->parameters[i] == name) _parameters[i] = {value, isTrigger};
}

std::string_view Animator::State() {
    return Prepare() ? std::string_view(_states->states[_state].name) : std::string_view();
}

void Animator::OnLateFrame() { Evaluate(Time::Delta()); }

void Animator::Evaluate(float seconds) {
    if (!Prepare()) return;
    if (_puppet.Advance(seconds, _states->states[_state].speed)) _parameters[AnimatorStates::Ended].value = 1;
    ChangeState();
    const AnimatorStates::State& state = _states->states[_state];
    if (state.followed != AnimatorStates::None && state.clip)
        _puppet.SetTime(Clamp01(_parameters[state.followed].value) * state.clip->length);
    _puppet.Pose();
}

void Animator::ChangeState() {
    for (const AnimatorStates::Transition& transition : _states->transitions) {
        bool isFromAny = transition.from == AnimatorStates::None;
        if ((!isFromAny && transition.from != _state) || !Holds(transition)) continue;
        UseTriggers(transition);
        if (isFromAny && transition.to == _state) continue;
        _state = transition.to;
        _parameters[AnimatorStates::Ended].value = 0;
        _puppet.Start(_states->states[_state].clip, transition.fade);
        return;
    }
}

bool Animator::Holds(const AnimatorStates::Transition& transition) const {
    for (const AnimatorStates::Condition& condition : transition.conditions) {
        float value = _parameters[condition.parameter].value;
        if (condition.isAbove ? value <= condition.limit : value >= condition.limit) return false;
    }
    return true;
}

void Animator::UseTriggers(const AnimatorStates::Transition& transition) {
    for (const AnimatorStates::Condition& condition : transition.conditions)
        if (Parameter& parameter = _parameters[condition.parameter]; parameter.isTrigger) parameter = {};
}
