#pragma once
// For the sources of this folder only.

#include "engine/data/Json.h"
#include "engine/scene/Component.h"

// Makes objects from a file. First it makes all objects and components, then it fills in their fields, so that each
// reference finds its target. The objects are dormant: no hook runs before Wake.
class ObjectBuilder : ReadContext {
public:
    // Paths that begin with "/" start at the first object shaped, or among the roots of the scene if there is one.
    explicit ObjectBuilder(const std::string& file, Scene* scene = nullptr)
        : ReadContext(file), _scene(scene) {}

    Object* Shape(const Json& plan, Object* parent = nullptr);
    // Fills in the fields of at most `most` components. True when no component is left.
    bool Fill(size_t most = SIZE_MAX);

    static Object* Copy(const Object& original, Object* parent);
    static void Wake(Object& object);
    // Loads the assets and templates that an object will need, without its children; may run on several threads.
    static void Preload(const Json& plan);

private:
    static void PreloadAll(const Json& plan);

    struct Filling {
        Component* component;
        const Json* json;
    };

    void Change(const Json& plan, Object& object);
    void Remove(const Json& plan, Object& object);
    void ShapeComponents(const Json& plan, Object& object);
    Tracked* Resolve(const Json& reference, const RecordType& wanted) override;
    Object* Walk(std::string_view path) const;
    Object* WalkFromTop(std::string_view path) const;

    Scene* _scene;
    Object* _top = nullptr;
    Object* _self = nullptr;
    std::vector<Filling> _fillings;
    size_t _filled = 0;
};
