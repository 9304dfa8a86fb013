#pragma once
#include "engine/data/Asset.h"
#include "engine/media/MeshData.h"

class Mesh;
struct TerrainRecipe;

// An island, from its *.terrain.json: ground in pieces, and what stands on it.
//     Terrain* island = Assets::Load<Terrain>("Terrain/Island1");
class Terrain : public Asset {
public:
    static const AssetKind Kind;

    struct Pose {
        Vec3 position;
        Quat rotation;
        float scale = 1;
    };
    struct Growth {
        std::string model; // "Models/Palm1"
        bool isSolid = false;
        std::vector<Pose> poses;
        Mesh* mesh = nullptr; // loaded together with the terrain, so that nobody has to wait for it later
    };

    explicit Terrain(const TerrainRecipe& recipe);
    ~Terrain() override;

    // The height of the ground as it is drawn; far out, of the bottom of the sea.
    float Height(float x, float z) const;
    // Nearly the same, but much faster.
    float RoughHeight(float x, float z) const;
    Vec3 Normal(float x, float z) const;

    const std::vector<std::unique_ptr<Mesh>>& Chunks() const { return _chunks; }
    const std::vector<Growth>& Growths() const { return _growths; }

private:
    struct Triangle {
        Vec3 a, b, c;
    };
    bool Find(float x, float z, Triangle& triangle) const;
    std::array<size_t, 3> CornersAt(int row, int column, bool upper) const; // indices into _points
    std::vector<Vec3> PointNormals() const;
    void BuildChunks(const TerrainRecipe& recipe, const class Ground& ground);
    void Grow(const TerrainRecipe& recipe, const class Ground& ground);

    int _rows = 0, _columns = 0;
    float _cell = 1, _floor = 0;
    std::vector<Vec3> _points; // row after row; every second row is moved half a cell to the right
    std::vector<std::unique_ptr<Mesh>> _chunks;
    std::vector<Growth> _growths;
};
