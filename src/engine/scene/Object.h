#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Matrix.h"
#include <span>
#include <string>
#include <string_view>
#include <vector>

class Component;
class ComponentType;
class RecordType;
class Scene;
class Template;

// A thing in a scene: a name, a pose, components that make it do something, and children that move along with it.
// Lives until Destroy takes effect; keep a Ref to it, never a pointer.
class Object final : public Tracked {
public:
    static const RecordType TypeInfo;

    // An empty active object, in the active scene when it has no parent.
    static Object* Create(std::string name, Object* parent = nullptr);

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    const std::string& Tag() const { return _tag; }
    void SetTag(std::string tag) { _tag = std::move(tag); }
    // See Layers.h. Children have layers of their own.
    int Layer() const { return _layer; }
    void SetLayer(int layer);

    // The template it was copied from, if any.
    const Template* Plan() const { return _plan; }

    // An object is active when it and all its parents are switched on. Acts at once.
    void SetActive(bool active);
    bool IsSwitchedOn() const { return _active; }
    bool IsActive() const { return _activeInHierarchy; }
    // From the call of Destroy for it or a parent to the end of the frame.
    bool IsDestroying() const;

    // ---- Hierarchy
    Object* Parent() const { return _parent; }
    Object& Root() const;
    // Keeps the place in the world, or the place relative to the parent.
    void SetParent(Object* parent, bool keepWorld = true);
    std::span<Object* const> Children() const { return _children; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);             // beyond the end: last
    bool IsPartOf(const Object& ancestor) const; // or the same
    // By path, "Body/Head"; inactive ones too.
    Object* Find(std::string_view path) const;
    // The same, but the path may begin at anything below.
    Object* FindBelow(std::string_view path) const;
    Scene* GetScene() const { return Root()._scene; }

    // ---- Components
    // A new component; its OnCreate has run when this returns if the object is active.
    template<class T> T* Add() { return static_cast<T*>(Add(T::TypeInfo)); }
    Component* Add(const ComponentType& type);
    // The first component of the class or one derived from it.
    template<class T> T* Get() const { return static_cast<T*>(Get(T::TypeInfo)); }
    Component* Get(const ComponentType& type) const;
    template<class T> T* GetInParents() const { return static_cast<T*>(GetInParents(T::TypeInfo)); }
    Component* GetInParents(const ComponentType& type) const;
    template<class T> T* GetInChildren(bool includeInactive = false) const {
        return static_cast<T*>(GetInChildren(T::TypeInfo, includeInactive));
    }
    Component* GetInChildren(const ComponentType& type, bool includeInactive) const;
    // All in this object and below it, parents first.
    template<class T> std::vector<T*> AllInChildren(bool includeInactive = true) const {
        std::vector<T*> found;
        ForEachInChildren(T::TypeInfo, includeInactive, &found, [](void* list, Component* component) {
            static_cast<std::vector<T*>*>(list)->push_back(static_cast<T*>(component));
        });
        return found;
    }
    std::span<Component* const> Components() const { return _components; }

    // ---- Pose
    Vec3 Position() const { return World().position; }
    Quat Rotation() const { return World().rotation; }
    Vec3 Scale() const { return World().scale; } // exact as long as no parent is both turned and stretched
    Vec3 Euler() const { return Rotation().ToEuler(); }
    Vec3 Right() const { return Rotation().Right(); }
    Vec3 Up() const { return Rotation().Up(); }
    Vec3 Forward() const { return Rotation().Forward(); }
    const Mat4& Matrix() const { return World().matrix; }
    // Changes whenever the pose in the world does.
    uint32_t PoseVersion() const { return World().version; }

    void SetPosition(Vec3 position);
    void SetRotation(Quat rotation);
    void SetPose(Vec3 position, Quat rotation);

    Vec3 LocalPosition() const { return _position; }
    Quat LocalRotation() const { return _rotation; }
    Vec3 LocalScale() const { return _scale; }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(Quat rotation);
    void SetLocalScale(Vec3 scale);
    void SetLocalPose(Vec3 position, Quat rotation);

    Vec3 ToWorld(Vec3 localPoint) const { return Matrix().Point(localPoint); }
    Vec3 ToLocal(Vec3 worldPoint) const;

private:
    friend class Component;
    friend class ComponentType;
    friend class FrameLoop;
    friend class ObjectBuilder;
    friend class Scenes;
    friend class Template;
    friend struct SceneState;
    friend class MoveWatcher;
    friend void Destroy(Object*);

    struct WorldPose {
        Vec3 position;
        Quat rotation;
        Vec3 scale;
        Mat4 matrix;
        uint32_t version = 0;
    };

    explicit Object(std::string name, Object* parent);
    ~Object();

    const WorldPose& World() const;
    void Moved();
    void Reordered();
    void UpdateActivity();
    void Detach();
    void ForEachInChildren(const ComponentType& type, bool includeInactive, void* list,
                           void (*add)(void*, Component*)) const;

    std::string _name, _tag;
    const Template* _plan = nullptr;
    Object* _parent = nullptr;
    Scene* _scene = nullptr; // of root objects
    std::vector<Object*> _children;
    std::vector<Component*> _components;

    Vec3 _position;
    Quat _rotation;
    Vec3 _scale = Vec3::One;
    mutable WorldPose _world;
    mutable bool _worldIsStale = true;

    bool _active = true, _activeInHierarchy = false, _doomed = false;
    bool _dormant = false; // under construction, or the original of a template: no hook ever runs
    bool _watched = false;
    int _layer = 0;
};

// Take effect at the end of the frame. Destroying none or something twice does nothing.
void Destroy(Object* object);
void Destroy(Component* component);

// Tells whoever keeps a copy of poses and layers, which is the physics world, what has changed.
class MoveWatcher {
public:
    static void Watch(Object& object);
    // Fills the list with what has moved or changed its layer since the last call; some may be there twice. Read the
    // pose of each: only a change of a pose that was read is reported again.
    static void Take(std::vector<Ref<Object>>& moved);

    // While one lives nothing is reported: the watcher's own changes are no news.
    struct Ignore {
        Ignore();
        ~Ignore();
    };

private:
    friend class Object;
    static void Report(Object& object);
};
