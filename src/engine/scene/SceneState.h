#pragma once
// What the scene module keeps for each running game. For the sources of this folder only.

#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scene.h"
#include <exception>
#include <map>

class Template;

// The components whose hook is called in each frame or step. A removed component leaves a gap, which the end of the
// next Run closes.
class HookList {
public:
    void Add(Component* component, uint32_t& place);
    void Remove(uint32_t place);

    template<class Call, class Place> void Run(const char* hook, Call call, Place place) {
        size_t count = _components.size(); // components that are added meanwhile wait for the next Run
        for (size_t i = 0; i < count; i++) {
            try {
                for (; i < count; i++)
                    if ((_current = _components[i])) call(*_current);
            } catch (...) {
                ReportFailure(_current, hook);
            }
        }
        if (!_hasGaps) return;
        _hasGaps = false;
        size_t kept = 0;
        for (Component* component : _components) {
            if (!component) continue;
            place(*component) = static_cast<uint32_t>(kept);
            _components[kept++] = component;
        }
        _components.resize(kept);
    }

private:
    std::vector<Component*> _components;
    Component* _current = nullptr;
    bool _hasGaps = false;
};

struct SceneState {
    static SceneState& Get();

    // Makes a parentless object part of a scene.
    void Adopt(Object* object, Scene* scene);

    std::vector<std::unique_ptr<Scene>> scenes; // the first one holds the objects that persist
    Scene* active = nullptr;
    std::map<const Template*, Object*> originals;

    std::vector<Ref<Component>> starting;
    HookList steps, frames;
    std::map<int, HookList> lates; // by order

    std::vector<Ref<Object>> doomedObjects;
    std::vector<Ref<Component>> doomedComponents;

    std::vector<Ref<Object>> moved;
    int ignoreMoves = 0;

    std::vector<RoutineState*> routines[3]; // by Wake
};
