#pragma once
#include "engine/data/Json.h"
#include "engine/input/Key.h"
#include "engine/scene/Object.h"
#include <array>

class Camera;

namespace GameFramework {

// Small functions for objects, cameras and keys.
class UiTools {
public:
    template<class T> static T* AddMissingComponent(Object& object) {
        T* component = object.Get<T>();
        return component ? component : object.Add<T>();
    }
    // If all children are inactive, activates them too, so that something is seen.
    static void SetActive(Object* object, bool active);
    // Changes all objects below, but not `object` itself.
    static void SetChildLayer(const Object& object, int layer);
    // "Canvas\Stick\Knob"
    static std::string GetHierarchy(const Object* object);

    // ---- Methods that data files may call, of all components that have one of that name
    static void Execute(Object& object, std::string_view method, const Json& argument = {});
    static void ExecuteAll(Object& root, std::string_view method, const Json& argument = {});
    static void Broadcast(std::string_view method, const Json& argument = {}); // to all active objects
    static std::string GetFuncName(const Component* component, std::string_view method); // "TweenScale/Play"

    // The point that the camera sees `depth` metres ahead, at this share of its picture from the lower left corner.
    static Vec3 PointAhead(const Camera& camera, Vec2 share, float depth);
    // ---- The rectangle that a camera sees so many metres ahead, in the space of an object if one is given
    using Points = std::array<Vec3, 4>;
    // In the order left, top, right, bottom.
    static Points GetSides(const Camera& camera, float depth, const Object* relativeTo = nullptr);
    // Clockwise from the lower left corner.
    static Points GetWorldCorners(const Camera& camera, float depth, const Object* relativeTo = nullptr);

    static Vec3 Round(Vec3 v);
    static Color ApplyPMA(Color color);       // multiplies the color by its opacity
    static std::string KeyToCaption(Key key); // a short name like "BS"; "" if the key has none
};

} // namespace GameFramework
