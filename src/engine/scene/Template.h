#pragma once
#include "engine/data/Asset.h"
#include "engine/scene/Object.h"
#include <atomic>
#include <functional>

// A plan for objects, from a file like data/Items/Crate.object.json:
//
//     {
//         "base": "Core/Item",                     // starts as that template; the rest changes or adds to it
//         "tag": "Item", "layer": "Item",           // also "name", "active": false
//         "position": [0, 1, 0], "rotation": [0, 90, 0], "scale": 2,
//         "components": {
//             "Item": {"_worth": 3, "_model": "/Model"},
//             "BoxCollider": {"_size": [1, 1, 1]},
//             "BoxCollider 2": {}                   // the second one of its class
//         },
//         "children": [{"name": "Model", …}]        // of a base: the child of that name is changed
//     }
//
// References are paths, "/Model/Lid" from the top of the file or "./Lid" from the object itself, with ":BoxCollider 2"
// behind where the class alone doesn't say which component; without "/" or "." in front the path of another template.
class Template : public Asset {
public:
    static const AssetKind Kind;

    // The object that copies are made from. Its fields can be read; none of its hooks ever run.
    Object* Original() const;
    template<class T> T* Get() const { return Original()->Get<T>(); }

    const Json& Source() const { return _source; }
    const std::string& File() const { return _file; }

private:
    friend class ObjectBuilder;

    Json _source;
    std::string _file;
    mutable std::atomic_flag _isPreloaded; // many objects of a scene are based on the same
};

// Runs on a copy before any of its hooks.
using Configure = std::function<void(Object& copy)>;

// Copies an object with everything below it: fields by value, references among the copied things to the copies. The
// copy is named "Crate(Clone)", and its creation hooks have run when this returns, unless it is inactive.
Object* Instantiate(const Object* original, Object* parent = nullptr, const Configure& configure = {});
Object* Instantiate(const Object* original, Vec3 position, Quat rotation, Object* parent = nullptr,
                    const Configure& configure = {});
inline Object* Instantiate(const Template* plan, Object* parent = nullptr) {
    return Instantiate(plan ? plan->Original() : nullptr, parent);
}
inline Object* Instantiate(const Template* plan, Vec3 position, Quat rotation, Object* parent = nullptr) {
    return Instantiate(plan ? plan->Original() : nullptr, position, rotation, parent);
}
