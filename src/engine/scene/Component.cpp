/*
 * Takes components from construction to the request for their destruction, and keeps the register
 * of their types. Make constructs a component on its object, Create runs OnCreate once, and
 * UpdateRunning compares the wanted state with the last one to enter or leave the frame's lists.
 * Destroy only marks and queues; the deletion follows in FrameLoop::DestroyDoomed.
 */
#include "engine/core/Log.h"
#include "engine/scene/Frame.h"
#include "engine/scene/SceneState.h"
#include <algorithm>

// The owner of the component that is being constructed, so that constructors can use `object` too.
static Object* constructedOn = nullptr;

const ComponentType Component::TypeInfo("Component", nullptr, {}, nullptr, 0, 0);

// Needs `constructedOn`, which Make sets, so a component can't be constructed with a plain `new`
// elsewhere.
Component::Component() : object(*constructedOn) {}

Component::~Component() { StopRoutines(); }

void Component::SetEnabled(bool enabled) {
    _enabled = enabled;
    if (_created) UpdateRunning();
}

bool Component::IsDestroying() const { return _doomed || object.IsDestroying(); }

void Component::StopRoutines() { RoutineOwner::StopAll(*this); }

void Component::Create() {
    if (_created) return;
    // Set before the hook, so that OnCreate can't be entered twice. It stays set if the hook
    // throws, and OnDestroy will still be called.
    _created = true;
    RunGuarded(this, "OnCreate", [&] { OnCreate(); });
}

void Component::UpdateRunning() {
    bool running = _enabled && object._activeInHierarchy && _created;
    if (running == _running) return;
    // Set before the hooks, so that an OnEnable which disables its own component gets OnDisable at
    // once.
    _running = running;
    SceneState& state = SceneState::Get();
    const ComponentType& type = GetType();
    // A started component returns to its lists directly; a new one waits for StartNew. Without any
    // hooks it needs neither.
    if (running) {
        if (_started)
            FrameLoop::Add(*this);
        else if (type.hooks)
            state.starting.push_back(this);
        RunGuarded(this, "OnEnable", [&] { OnEnable(); });
    } else {
        if (_started) FrameLoop::Remove(*this);
        RunGuarded(this, "OnDisable", [&] { OnDisable(); });
    }
}

void Destroy(Component* component) {
    if (!component || component->_doomed) return;
    component->_doomed = true;
    SceneState::Get().doomedComponents.push_back(component);
}

void Destroy(Object* object) {
    if (!object || object->_doomed) return;
    object->_doomed = true;
    SceneState::Get().doomedObjects.push_back(object);
}

void ReportFailure(const Component* component, const char* where) {
    std::string place =
        component ? Format("{} on \"{}\"", component->GetType().name, component->object.Name()) : "Something";
    // Throws the current exception again to learn its type, so this may only be called from within
    // a catch block.
    try {
        throw;
    } catch (const std::exception& problem) {
        LogError("{} failed in {}: {}", place, where, problem.what());
    } catch (...) {
        LogError("{} failed in {}", place, where);
    }
}

// ---- Types

static std::map<std::string_view, const ComponentType*>& Types() {
    // Created at first use, because the types are static objects in many source files and register
    // in no fixed order.
    static std::map<std::string_view, const ComponentType*> types;
    return types;
}

ComponentType::ComponentType(std::string_view name, const ComponentType* base, std::vector<Field> fields,
                             Factory create, uint8_t hooks, int lateOrder)
    : RecordType(name, std::move(fields)), base(base), create(create), hooks(hooks), lateOrder(lateOrder) {
    // The first class keeps the name, and Find goes on returning it.
    if (!Types().emplace(name, this).second) LogError("Two component classes are named {}", name);
}

const ComponentType* ComponentType::Find(std::string_view name) {
    auto found = Types().find(name);
    return found == Types().end() ? nullptr : found->second;
}

std::vector<const ComponentType*> ComponentType::All() {
    std::vector<const ComponentType*> all;
    for (auto& [name, type] : Types()) all.push_back(type);
    return all;
}

bool ComponentType::IsA(const ComponentType& type) const {
    for (const ComponentType* t = this; t; t = t->base)
        if (t == &type) return true;
    return false;
}

const Field* ComponentType::FindField(std::string_view field) const {
    // Starts at the class itself, so its field hides one of the same name in a base.
    for (const ComponentType* t = this; t; t = t->base)
        if (const Field* found = t->RecordType::Find(field)) return found;
    return nullptr;
}

Component* ComponentType::Make(Object& object) const {
    if (!create)
        throw std::logic_error(std::string(name) + " is abstract: use one of the classes derived from it");
    // The former owner is put back afterwards, so that a constructor can itself make a component
    // on another object.
    Object* outer = std::exchange(constructedOn, &object);
    Component* component = create();
    constructedOn = outer;
    object._components.push_back(component);
    return component;
}
