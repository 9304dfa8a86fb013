// Shows a model or picture of the data folder while it is being written:
//     preview data/Models/Crate.mesh.json crate.png     from four sides
//     preview data/Models/Rock*.mesh.json rocks.png     one beside the other
//     preview data/GuideUI/Icons.svg icons.png
#include "engine/data/Asset.h"
#include "engine/data/Palette.h"
#include "engine/math/Math.h"
#include "engine/media/MeshData.h"
#include "engine/recipes/Mesh.h"
#include "engine/recipes/Recipes.h"
#include "engine/recipes/Scene.h"
#include "engine/recipes/Terrain.h"
#include <chrono>
#include <cstdio>

static constexpr int ViewSize = 480;

// Prints how long something takes to make.
template<class Make> static auto Timed(const AssetFile& file, Make make) {
    auto start = std::chrono::steady_clock::now();
    auto made = make();
    std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
    std::printf("%s: %.0f ms\n", file.name.c_str(), time.count());
    return made;
}

static void Describe(const MeshData& mesh) {
    Vec3 size = mesh.GetBounds().max - mesh.GetBounds().min;
    std::printf("    %zu triangles, %.2f x %.2f x %.2f m", mesh.indices.size() / 3, size.x, size.y, size.z);
    for (const MeshData::Bone& bone : mesh.bones) std::printf(" %s", bone.name.c_str());
    std::puts("");
}

static Image View(const MeshData& mesh, Vec3 direction) {
    Bounds bounds = mesh.GetBounds();
    direction = direction.Normalized();
    SceneRecipe scene;
    scene.fov = 30;
    scene.look = bounds.Center();
    // Moves the camera as close as possible, so that everything is still in the picture.
    Quat back = Quat::Look(-direction).Inverse();
    float distance = 0, slope = std::tan(scene.fov * DegToRad / 2) * 0.95f;
    for (const MeshData::Vertex& vertex : mesh.vertices) {
        Vec3 seen = back * (vertex.position - scene.look);
        distance = std::max(distance, std::max(std::abs(seen.x), std::abs(seen.y)) / slope - seen.z);
    }
    scene.eye = scene.look + direction * distance;
    scene.sky.colors = {{0.86f, 0.93f, 0.94f, 1}, {0.72f, 0.86f, 0.92f, 1}};
    scene.sun = direction + Quat::Look(-direction) * Vec3{-0.7f, 0.9f, 0};
    scene.sunlight = 1.1f;
    scene.width = scene.height = ViewSize;
    return PaintScene(scene, mesh);
}

static bool SaveIsland(const AssetFile& file, const std::string& path) {
    auto* island = Timed(file, [&] { return Assets::Load<Terrain>(file.path); });
    if (!island) return false;
    size_t triangles = 0, plants = 0;
    for (const auto& chunk : island->Chunks()) triangles += chunk->Data().indices.size() / 3;
    for (const Terrain::Growth& growth : island->Growths()) plants += growth.poses.size();
    std::printf("    %zu triangles, %zu things on it\n", triangles, plants);
    SceneRecipe scene;
    scene.width = 1200;
    scene.height = 720;
    scene.terrain = file.path;
    scene.water = true;
    scene.shallow = PaletteColor("shallows");
    scene.deep = PaletteColor("sea");
    scene.sky.colors = {PaletteColor("foam"), PaletteColor("sky"), PaletteColor("skyHigh")};
    scene.haze = 3500;
    scene.sun = {-0.5f, 0.7f, -0.4f};
    scene.eye = {-60, 190, -330};
    scene.look = {0, 0, -10};
    scene.fov = 33;
    MeshData mesh = SceneMesh(scene, file.name);
    Image above = PaintScene(scene, mesh);
    // Adds the view of a player who comes to the camp fire.
    Vec3 fire;
    for (const Terrain::Growth& growth : island->Growths())
        if (growth.model == "Models/CampFire") fire = growth.poses[0].position;
    scene.eye = fire + Vec3{3, 0, -15};
    scene.eye.y = std::max(island->Height(scene.eye.x, scene.eye.z), 0.0f) + 1.7f;
    scene.look = fire + Vec3{0, 2, 0};
    scene.fov = 60;
    Image below = PaintScene(scene, mesh);
    Image both(1200, 1440);
    std::copy(below.pixels.begin(), below.pixels.end(), both.pixels.begin());
    std::copy(above.pixels.begin(), above.pixels.end(), both.pixels.begin() + 1200 * 720);
    return both.SavePng(path);
}

static Image Sheet(const std::vector<Image>& views) {
    int columns = 1;
    while (columns * columns < static_cast<int>(views.size())) columns++;
    int rows = (static_cast<int>(views.size()) + columns - 1) / columns;
    Image sheet(ViewSize * columns, ViewSize * rows);
    for (int i = 0; i < static_cast<int>(views.size()); i++)
        for (int y = 0; y < ViewSize; y++)
            for (int x = 0; x < ViewSize; x++)
                sheet.At(x + i % columns * ViewSize, y + (rows - 1 - i / columns) * ViewSize) =
                    views[i].At(x, y);
    return sheet;
}

int main(int count, char** arguments) {
    if (count < 3) {
        std::puts("preview FILE... OUT.png, with files of the data folder");
        return 1;
    }
    std::vector<Image> views;
    for (int i = 1; i < count - 1; i++) {
        std::string name = arguments[i];
        if (name.starts_with("data/")) name.erase(0, 5);
        AssetFile file{name.substr(0, name.find('.')), name, {}};
        if (!Assets::Read(name, file.text)) {
            std::printf("there is no %s in the data folder\n", name.c_str());
            return 1;
        }
        if (name.ends_with(".terrain.json")) return !SaveIsland(file, arguments[count - 1]);
        if (!name.ends_with(".mesh.json")) {
            Image image;
            return !Timed(file, [&] { return BuildImage(file, image); }) ||
                   !image.SavePng(arguments[count - 1]);
        }
        MeshData mesh;
        if (!Timed(file, [&] { return BuildMesh(file, mesh); })) return 1;
        Describe(mesh);
        views.push_back(View(mesh, {0.6f, 0.45f, 1}));
        if (count > 3) continue;
        for (Vec3 direction : {Vec3{1, 0.05f, 0}, Vec3{0.01f, 1, 0.02f}, Vec3{-0.7f, 0.3f, -1}})
            views.push_back(View(mesh, direction));
    }
    return !Sheet(views).SavePng(arguments[count - 1]);
}
