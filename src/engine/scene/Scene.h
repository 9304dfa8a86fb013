#pragma once
#include "engine/scene/Object.h"
#include <memory>

// The objects of one file like data/Scenes/Island1.scene.json ({"objects": […]}, each as in Template.h).
class Scene final : public Tracked {
public:
    const std::string& Name() const { return _name; }
    std::span<Object* const> Roots() const { return _roots; }
    bool IsLoaded() const { return _loaded; }

private:
    friend class Scenes;
    friend class Object;
    friend struct SceneState;
    std::string _name;
    std::vector<Object*> _roots;
    bool _loaded = false;
};

// A load or unload under way: `co_await Until([this] { return _load->done; })`.
struct SceneWork {
    float progress = 0; // reading and building take it to 0.9, activation to 1
    bool done = false, failed = false;
};
using SceneWorkRef = std::shared_ptr<const SceneWork>;

// Runs for each scene once all its objects are there, before any of their hooks.
class AtSceneBuilt {
public:
    explicit AtSceneBuilt(void (*run)(Scene& scene));
};

class Scenes {
public:
    // Names of all scenes that belong to the game, in the order of data/Scenes/Scenes.json.
    static const std::vector<std::string>& All();
    static std::vector<Scene*> Loaded();
    static Scene* Find(std::string_view name);
    // Where new objects without a parent go: the scene that was last loaded whole.
    static Scene* Active();
    static void SetActive(Scene* scene);

    // Reads and prepares in the background and builds a little each frame. `replace` unloads the others on activation.
    static SceneWorkRef Load(const std::string& name, bool replace = false);
    static SceneWorkRef Unload(Scene* scene);
    // All at once; for starting up and tests.
    static Scene* LoadNow(const std::string& name, bool replace = false);

    // The object survives its scene.
    static void Persist(Object* object);

    // In all loaded scenes, in their order, and then among what persists.
    static Object* FindObject(std::string_view name, bool includeInactive = true);
    template<class T> static T* FindFirst(bool includeInactive = false) {
        auto found = FindAll<T>(includeInactive);
        return found.empty() ? nullptr : found.front();
    }
    template<class T> static std::vector<T*> FindAll(bool includeInactive = false) {
        std::vector<T*> found;
        for (Scene* scene : Searched())
            for (Object* root : scene->Roots())
                for (T* component : root->AllInChildren<T>(includeInactive)) found.push_back(component);
        return found;
    }

    static void DestroyAll();

private:
    friend class FrameLoop;
    static std::vector<Scene*> Searched();
    static void Work();
    static void Activate(struct SceneLoad& load);
    static void DropEmpty();
};
