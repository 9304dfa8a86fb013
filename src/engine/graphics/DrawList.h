#pragma once
#include "engine/graphics/QuadVertex.h"
#include "engine/graphics/View.h"
#include "engine/math/Rect.h"
#include <span>
#include <vector>

class Material;
class Mesh;
class ShaderValues;

// The upper three rows of a matrix.
struct MeshPose {
    Vec4 rows[3];
};

// Everything that one view shows, put into a good order and drawn with few calls. What is added must stay until the
// picture is finished; `extra` values count before those of the material.
class DrawList {
public:
    // An ordered list is drawn in the order in which things were added, whatever their distance.
    void Begin(const View& view, bool isOrdered = false);
    // Things farther away than that are drawn without shadows, and things that no lamp reaches without lamps.
    void SetShadowEnd(float distance) { _shadowEnd = distance; }
    void AddLamp(Vec3 center, float reach) { _lamps.push_back({center, reach}); }
    const View& GetView() const { return _view; }

    void Add(const Mesh& mesh, const Material& material, const Mat4& pose,
             const ShaderValues* extra = nullptr);
    // A mesh whose bones have moved its points by these matrices, from its space into the world.
    void AddBent(const Mesh& mesh, const Material& material, std::span<const Mat4> bones,
                 const ShaderValues* extra = nullptr);
    // Room for quads in the world, each with its corners clockwise from the lower left one. They are as far away as
    // `middle` is. The room is valid until the next call.
    std::span<QuadVertex> AddQuads(const Material& material, size_t count, Vec3 middle,
                                   const ShaderValues* extra = nullptr);
    // What is added from now on is only visible within these pixels.
    void Clip(const Rect& pixels);

    // True while things are added that nobody can see. They are drawn to have everything ready that they need.
    bool isUnseen = false;

    // Nothing can be added after this call. Upload follows when all lists of a picture are finished.
    void Finish();
    static void Upload();
    bool IsEmpty() const { return _items.empty(); }
    bool HasSeeThrough() const { return !_items.empty() && _items.back().key >> 63; }
    // Solid things are large or small in the picture.
    enum Part { Solid, Large, Small, SeeThrough, All };
    void Draw(Part part, uint64_t keywords = 0) const;

private:
    enum Kind : uint8_t { Rigid, Bent, Quads };
    struct Item {
        uint64_t key;
        const Mesh* mesh;
        const Material* material;
        const ShaderValues* extra;
        uint32_t first, count; // poses or vertices
        Kind kind;
        uint8_t level; // of the mesh
        uint8_t light; // a sum of `Light`
        bool isLarge;
        uint16_t clip; // 0 for none; then from 1

        // Whether one call can draw both.
        bool Joins(const Item& other) const;
    };

    enum Light : uint8_t { Shadows = 1, Lamps = 2, Unseen = 4 };
    struct Lamp {
        Vec3 center;
        float reach;
    };

    Item& Add(Kind kind, const Mesh* mesh, const Material& material, const ShaderValues* extra, Vec3 middle,
              float scale = 1);
    uint8_t LightOn(const Material& material, Vec3 middle, float radius) const;
    uint64_t SortKey(const Item& item, uint32_t model, Vec3 middle) const;
    void AddPose(const Mat4& pose);
    uint32_t CopyToStreams(const Item& item) const;
    static uint64_t ForLight(const Item& item, uint64_t keywords);
    void DrawItem(const Item& item, uint64_t keywords) const;
    void CountItem(const Item& item) const;

    View _view;
    bool _isOrdered = false;
    std::vector<Item> _items;
    std::vector<MeshPose> _poses;
    std::vector<QuadVertex> _vertices;
    std::vector<Rect> _clips;
    std::vector<Lamp> _lamps;
    float _shadowEnd = 0;
};
