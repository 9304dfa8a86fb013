/*
 * Runs one frame as a fixed sequence: input and new components, physics steps, frame hooks,
 * routines and tweens, late hooks, output, and last the destruction of everything doomed. The
 * lists of components are kept in SceneState and the clocks in TimeState. Other code joins a phase
 * by defining a FramePart. Hooks run guarded, so a failing one doesn't end the frame.
 */
#include "engine/scene/Frame.h"
#include "engine/scene/SceneState.h"
#include "engine/scene/TimeState.h"
#include "engine/scene/Tween.h"

// A frame after a long stall doesn't try to catch up on all the steps it missed.
static constexpr double LongestCatchUp = 0.25;

static std::vector<void (*)()>& Parts(FramePhase phase) {
    // The array ends at Picture, so a phase with a higher value would need it to be longer. Like
    // the register of types, it has to exist before the static objects that fill it.
    static std::vector<void (*)()> parts[static_cast<int>(FramePhase::Picture) + 1];
    return parts[static_cast<int>(phase)];
}

FramePart::FramePart(FramePhase phase, void (*run)()) { Parts(phase).push_back(run); }

static void RunParts(FramePhase phase) {
    for (auto run : Parts(phase)) RunGuarded(nullptr, "a part of the frame", run);
}

// ---- Components in their lists

void HookList::Add(Component* component, uint32_t& place) {
    // The component remembers its place, so that it can be removed without a search.
    place = static_cast<uint32_t>(_components.size());
    _components.push_back(component);
}

void HookList::Remove(uint32_t place) {
    // Erasing would shift all later components and make their places wrong: [A, B, C] becomes [A,
    // null, C], and C is still at 2.
    _components[place] = nullptr;
    _hasGaps = true;
}

void FrameLoop::Add(Component& component) {
    SceneState& state = SceneState::Get();
    const ComponentType& type = component.GetType();
    if (type.Has(Hook::Step)) state.steps.Add(&component, component._places[0]);
    if (type.Has(Hook::Frame)) state.frames.Add(&component, component._places[1]);
    if (type.Has(Hook::LateFrame)) state.lates[type.lateOrder].Add(&component, component._places[2]);
}

// Has to mirror Add, as a place only means something while the component is in that list.
// UpdateRunning sees to it by acting on changes alone.
void FrameLoop::Remove(Component& component) {
    SceneState& state = SceneState::Get();
    const ComponentType& type = component.GetType();
    if (type.Has(Hook::Step)) state.steps.Remove(component._places[0]);
    if (type.Has(Hook::Frame)) state.frames.Remove(component._places[1]);
    if (type.Has(Hook::LateFrame)) state.lates[type.lateOrder].Remove(component._places[2]);
}

void FrameLoop::StartNew() {
    SceneState& state = SceneState::Get();
    // Counts by index, because an OnStart can add to the list. Those components are started in the
    // same round.
    for (size_t i = 0; i < state.starting.size(); i++) {
        Component* component = state.starting[i];
        // A component switched off and on before its start is queued twice, and one switched off
        // for good is still here. It is queued again if it runs later.
        if (!component || !component->_running || component->_started) continue;
        // Comes before OnStart, so that a component which disables itself there is taken out of
        // the lists again.
        component->_started = true;
        Add(*component);
        RunGuarded(component, "OnStart", [&] { component->OnStart(); });
    }
    state.starting.clear();
}

// ---- Destruction

void FrameLoop::DestroyDoomed() {
    SceneState& state = SceneState::Get();
    // Hooks may destroy more things, which are added to the lists and go in the same round.
    for (size_t c = 0, o = 0; c < state.doomedComponents.size() || o < state.doomedObjects.size();) {
        // Doomed components go first; an object is only taken when no component is waiting.
        if (c < state.doomedComponents.size()) {
            if (Component* component = state.doomedComponents[c++]) Destroy(*component);
        } else if (Object* object = state.doomedObjects[o++]) {
            Destroy(*object);
        }
    }
    state.doomedComponents.clear();
    state.doomedObjects.clear();
    Scenes::DropEmpty();
}

void FrameLoop::Destroy(Component& component) {
    component.Unregister();
    // Leaves the lists and calls OnDisable while the component is still whole.
    component.SetEnabled(false);
    if (component._created) RunGuarded(&component, "OnDestroy", [&] { component.OnDestroy(); });
    std::erase(component.object._components, &component);
    delete &component;
}

void FrameLoop::Destroy(Object& object) {
    // All of them leave the engine's lists before the first hook runs.
    for (Component* component : object.AllInChildren<Component>()) component->Unregister();
    object.SetActive(false);
    // Collected anew, since hooks may have added or removed components in the meantime.
    auto parts = object.AllInChildren<Component>();
    for (Component* component : parts)
        if (component->_created) RunGuarded(component, "OnDestroy", [&] { component->OnDestroy(); });
    // All references are cleared first, so that no destructor finds an object that is half destroyed.
    Forget(object);
    delete &object;
}

void FrameLoop::Forget(Object& object) {
    for (Component* component : object._components) component->Forget();
    for (Object* child : object._children) Forget(*child);
    object.Tracked::Forget();
}

// ---- The frame

void FrameLoop::RunStep() {
    TimeState& time = TimeState::Get();
    // The clock moves first, so OnStep sees the time at which its step ends.
    time.stepTime += Time::StepLength();
    time.step++;
    SceneState::Get().steps.Run(
        "OnStep", [](Component& c) { c.OnStep(); }, [](Component& c) -> uint32_t& { return c._places[0]; });
    RunParts(FramePhase::Simulate);
    RoutineOwner::Resume(Wake::Step);
}

void FrameLoop::Run(float seconds) {
    TimeState& time = TimeState::Get();
    SceneState& state = SceneState::Get();
    time.frame++;
    time.realDelta = seconds;
    time.real += seconds;
    time.delta = seconds * time.scale;
    time.now += time.delta;

    RunParts(FramePhase::Events);
    RunParts(FramePhase::Receive);
    Scenes::Work();
    // Before the steps, so that OnStart precedes a component's first OnStep.
    StartNew();
    // With `now` at 10 and `stepTime` at 9, it is raised to 9.75. Steps of 0.02 then run 12 times,
    // to 9.99, and the remaining 0.01 is left for the next frame. A short frame may have no step
    // at all.
    time.stepTime = std::max(time.stepTime, time.now - LongestCatchUp);
    while (time.stepTime + Time::StepLength() <= time.now) RunStep();
    RunParts(FramePhase::Tick);
    RunParts(FramePhase::Pointer);
    state.frames.Run(
        "OnFrame", [](Component& c) { c.OnFrame(); }, [](Component& c) -> uint32_t& { return c._places[1]; });
    RoutineOwner::Resume(Wake::Frame);
    Tween::Advance();
    for (auto& [order, list] : state.lates)
        list.Run(
            "OnLateFrame", [](Component& c) { c.OnLateFrame(); },
            [](Component& c) -> uint32_t& { return c._places[2]; });
    RunParts(FramePhase::Send);
    RunParts(FramePhase::Layout);
    RunParts(FramePhase::Sound);
    RunParts(FramePhase::Picture);
    RoutineOwner::Resume(Wake::EndOfFrame);
    // Last, so that whatever was destroyed during the frame can be used until here, even by
    // routines waiting for its end.
    DestroyDoomed();
}
