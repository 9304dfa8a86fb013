#pragma once
#include "engine/data/Json.h"
#include "engine/input/Key.h"
#include "engine/scene/Object.h"
#include <array>

class Camera;

namespace GameFramework {

// Small things to do with objects, for whatever shows them.
class UiTools {
public:
    template<class T> static T* AddMissingComponent(Object& object) {
        T* component = object.Get<T>();
        return component ? component : object.Add<T>();
    }
    // With all below it when there all is switched off, so that something is seen.
    static void SetActive(Object* object, bool active);
    static void SetChildLayer(const Object& object, int layer); // of all below it
    // "Canvas\Stick\Knob"
    static std::string GetHierarchy(const Object* object);

    // ---- Methods that data files may call, of all components that have one of that name
    static void Execute(Object& object, std::string_view method, const Json& argument = {});
    static void ExecuteAll(Object& root, std::string_view method, const Json& argument = {});
    static void Broadcast(std::string_view method, const Json& argument = {}); // in all active objects
    static std::string GetFuncName(const Component* component, std::string_view method); // "TweenScale/Play"

    // What a camera sees so many metres ahead, at that share of its picture from the lower left corner.
    static Vec3 PointAhead(const Camera& camera, Vec2 share, float depth);
    // ---- The rectangle that a camera sees so many metres ahead, in the space of an object if one is given
    using Points = std::array<Vec3, 4>;
    // Left, top, right, bottom.
    static Points GetSides(const Camera& camera, float depth, const Object* relativeTo = nullptr);
    // From the lower left one clockwise.
    static Points GetWorldCorners(const Camera& camera, float depth, const Object* relativeTo = nullptr);

    static Vec3 Round(Vec3 v);
    static Color ApplyPMA(Color color);       // with its opacity multiplied in
    static std::string KeyToCaption(Key key); // as short as it gets: "BS"; "" for what has none
};

} // namespace GameFramework
