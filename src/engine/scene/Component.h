#pragma once
#include "engine/data/Record.h"
#include "engine/scene/Object.h"
#include "engine/scene/Routine.h"

struct Contact;
class Collider;

// What a game object does. A class lists its fields once, in its source file:
//
//     class Lantern : public Component {              // Lantern.h
//         COMPONENT(Lantern, Component)
//         float _brightness = 1;                      // defaults stand in the class, data files override them
//         Ref<Object> _flame;
//     protected:
//         void OnFrame() override;
//         Routine Flicker();
//     };
//     FIELDS(Lantern, _brightness, _flame)            // Lantern.cpp
//
// Hooks that a class doesn't override cost nothing. One that throws is logged and ends alone.
class Component : public Tracked {
public:
    using FieldOwner = Component;
    static const ComponentType TypeInfo;
    virtual const ComponentType& GetType() const { return TypeInfo; }

    Component();
    virtual ~Component();

    Object& object;

    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    // Enabled, on an object that is active in its hierarchy.
    bool IsRunning() const { return _running; }
    // True from the call of Destroy until the component is gone, at the end of the frame.
    bool IsDestroying() const;

    // The same as object.Get().
    template<class T> T* Get() const { return object.Get<T>(); }

    // Ends all routines that this component has running.
    void StopRoutines();

protected:
    // Once, inside Add or Instantiate, or at the object's first activation. Parents come before their children. An
    // object that never becomes active gets neither OnCreate nor OnDestroy.
    virtual void OnCreate() {}
    // Whenever the component starts or stops running; OnDisable also comes before OnDestroy.
    virtual void OnEnable() {}
    virtual void OnDisable() {}
    // Once, before the first step or frame hook. Everything that was created together with this component has had its
    // OnCreate by then.
    virtual void OnStart() {}
    // Before each physics step.
    virtual void OnStep() {}
    // Once a frame.
    virtual void OnFrame() {}
    // After all frame hooks, routines and tweens, in the order of `static constexpr int LateOrder` (0 if not given).
    virtual void OnLateFrame() {}
    // At the end of the frame in which it was destroyed; references still work.
    virtual void OnDestroy() {}

    // The object got another parent, or another place among its siblings.
    virtual void OnReorder() {}

    // After each physics step, on the object of a collider and on that of its body.
    virtual void OnContactBegin(const Contact&) {}
    virtual void OnContactStay(const Contact&) {}
    virtual void OnContactEnd(const Contact&) {}
    virtual void OnTriggerEnter(Collider&) {}
    virtual void OnTriggerStay(Collider&) {}
    // Not called when one of the two objects is deactivated or destroyed.
    virtual void OnTriggerExit(Collider&) {}

private:
    friend class Object;
    friend class ComponentType;
    friend class FrameLoop;
    friend class ContactReporter;
    friend class RoutineOwner;
    friend class ObjectBuilder;
    friend void Destroy(Component*);

    // The first call when the component is about to be destroyed; for parts of the engine that keep lists of
    // components.
    virtual void Unregister() {}
    void Create();
    void UpdateRunning();

    RoutineState* _routines = nullptr;
    uint32_t _places[3] = {}; // in the lists of step, frame and late hooks
    bool _enabled = true, _running = false, _created = false, _started = false, _doomed = false;
};

// Logs the exception being handled: "Crab on "Spidercrab(Clone)" failed in OnFrame: …".
void ReportFailure(const Component* component, const char* where);

// Runs a callback. When it throws, the failure is logged, with the component if there is one, and the game goes on.
template<class Call> void RunGuarded(const Component* component, const char* where, Call call) {
    try {
        call();
    } catch (...) {
        ReportFailure(component, where);
    }
}

enum class Hook : uint8_t { Start, Step, Frame, LateFrame, Contact, Trigger };

// A component class: its name, fields, base and which hooks it overrides.
class ComponentType : public RecordType {
public:
    using Factory = Component* (*)();

    ComponentType(std::string_view name, const ComponentType* base, std::vector<Field> fields, Factory create,
                  uint8_t hooks, int lateOrder);

    static const ComponentType* Find(std::string_view name);
    static std::vector<const ComponentType*> All(); // by their names

    bool IsA(const ComponentType& type) const;
    bool Has(Hook hook) const { return hooks >> static_cast<int>(hook) & 1; }
    // Looks in the base classes too.
    const Field* FindField(std::string_view field) const;
    // Calls `visit(field)` for the fields of the class and its bases.
    template<class Visit> void ForEachField(Visit visit) const {
        if (base) base->ForEachField(visit);
        for (const Field& field : fields) visit(field);
    }
    // Puts a new component on an object, without any hook.
    Component* Make(Object& object) const;

    const ComponentType* const base;
    const Factory create; // null for abstract classes
    const uint8_t hooks;
    const int lateOrder;
};

#define COMPONENT(Type, Base)                                                                                \
public:                                                                                                      \
    static const ComponentType TypeInfo;                                                                     \
    const ComponentType& GetType() const override { return TypeInfo; }                                       \
    template<class T = Type> static ComponentType Describe(std::vector<Field> fields) {                      \
        ComponentType::Factory create = nullptr;                                                             \
        if constexpr (!std::is_abstract_v<T>) create = []() -> Component* { return new T(); };               \
        int lateOrder = 0;                                                                                   \
        if constexpr (requires { T::LateOrder; }) lateOrder = T::LateOrder;                                  \
        constexpr bool contact = OVERRIDES(OnContactBegin, const Contact&) ||                                \
                                 OVERRIDES(OnContactStay, const Contact&) ||                                 \
                                 OVERRIDES(OnContactEnd, const Contact&);                                    \
        constexpr bool trigger = OVERRIDES(OnTriggerEnter, Collider&) ||                                     \
                                 OVERRIDES(OnTriggerStay, Collider&) || OVERRIDES(OnTriggerExit, Collider&); \
        constexpr int hooks = OVERRIDES(OnStart) | OVERRIDES(OnStep) << 1 | OVERRIDES(OnFrame) << 2 |        \
                              OVERRIDES(OnLateFrame) << 3 | contact << 4 | trigger << 5;                     \
        return {#Type, &Base::TypeInfo, std::move(fields), create, hooks, lateOrder};                        \
    }                                                                                                        \
                                                                                                             \
private:

// The type of a pointer to an inherited member names the class that wrote it.
#define OVERRIDES(hook, ...) (!std::is_same_v<decltype(&T::hook), void (Component::*)(__VA_ARGS__)>)

template<class T>
requires std::derived_from<T, Component> || std::same_as<T, Object>
struct ValueTraits<Ref<T>> {
    static bool Read(Ref<T>& value, const Json& json, ReadContext& context) {
        Tracked* target = context.Resolve(json, T::TypeInfo);
        if (target) value = static_cast<T*>(target);
        return target;
    }
    static void Write(const Ref<T>&, JsonWriter& writer) { writer.Null(); }
    static void Remap(Ref<T>& value, const CopyMap& copies) {
        if (Tracked* copy = copies.CopyOf(value.Get())) value = static_cast<T*>(copy);
    }
};
