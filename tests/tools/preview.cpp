// Shows a model or picture of the data folder while it is being written:
//     preview data/Models/Crate.mesh.json crate.png     four views on one sheet
//     preview data/GuideUI/Icons.svg icons.png
#include "engine/data/Asset.h"
#include "engine/math/Math.h"
#include "engine/media/MeshData.h"
#include "engine/recipes/Recipes.h"
#include "engine/recipes/Scene.h"
#include <chrono>
#include <cstdio>

static constexpr int ViewSize = 480;

static Image Sheet(const MeshData& mesh) {
    Bounds bounds = mesh.GetBounds();
    Vec3 middle = bounds.Center();
    float radius = bounds.Extents().Length();
    SceneRecipe scene;
    scene.fov = 30;
    scene.look = middle;
    scene.sky.colors = {Color{0.86f, 0.93f, 0.94f, 1}, Color{0.72f, 0.86f, 0.92f, 1}};
    scene.sunlight = 1.1f;
    Image sheet(ViewSize * 2, ViewSize * 2);
    // From the front and the right, from the right, from above, from behind.
    Vec3 directions[] = {{0.6f, 0.45f, 1}, {1, 0.05f, 0}, {0.01f, 1, 0.02f}, {-0.7f, 0.3f, -1}};
    for (int view = 0; view < 4; view++) {
        Vec3 direction = directions[view].Normalized();
        scene.eye = middle + direction * (radius / std::sin(scene.fov * DegToRad / 2) * 0.93f);
        scene.sun = direction + Quat::Look(-direction) * Vec3{-0.7f, 0.9f, 0};
        Image image = PaintScene(scene, mesh, ViewSize, ViewSize);
        for (int y = 0; y < ViewSize; y++)
            for (int x = 0; x < ViewSize; x++)
                sheet.At(x + view % 2 * ViewSize, y + (1 - view / 2) * ViewSize) = image.At(x, y);
    }
    return sheet;
}

int main(int count, char** arguments) {
    if (count != 3) {
        std::puts("preview DATAFILE OUT.png");
        return 1;
    }
    std::string name = arguments[1];
    if (name.starts_with("data/")) name.erase(0, 5);
    AssetFile file{name.substr(0, name.find('.')), name, {}};
    if (!Assets::Read(name, file.text)) {
        std::printf("there is no %s in the data folder\n", name.c_str());
        return 1;
    }
    auto start = std::chrono::steady_clock::now();
    auto milliseconds = [&] {
        return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    };
    if (!name.ends_with(".mesh.json")) {
        Image image;
        if (!BuildImage(file, image)) return 1;
        std::printf("%d x %d, %.0f ms\n", image.width, image.height, milliseconds());
        return !image.SavePng(arguments[2]);
    }
    MeshData mesh;
    if (!BuildMesh(file, mesh)) return 1;
    Vec3 size = mesh.GetBounds().max - mesh.GetBounds().min;
    std::printf("%zu triangles, %zu vertices, %.2f x %.2f x %.2f m, %.0f ms\n", mesh.indices.size() / 3,
                mesh.vertices.size(), size.x, size.y, size.z, milliseconds());
    for (const MeshData::Bone& bone : mesh.bones) std::printf("%s ", bone.name.c_str());
    if (!mesh.bones.empty()) std::puts("");
    return !Sheet(mesh).SavePng(arguments[2]);
}
