#include "Stage.h"
#include "engine/graphics/DrawCosts.h"
#include "engine/graphics/Hills.h"
#include "engine/graphics/InstancedRenderer.h"
#include "engine/recipes/Terrain.h"
#include "engine/recipes/TerrainRecipe.h"

// Flat ground with a hill, 12 m high and 40 m wide, in front of the viewer.
class HorizonTest : public Stage {
protected:
    HorizonTest() : ground(Recipe()) {
        sun->SetEnabled(false); // no shadows, which would be drawn for hidden things too
        camera->object.SetPosition({0, 2, -60});
        Object::Create("Island")->Add<Hills>()->SetTerrain(&ground);
    }

    static TerrainRecipe Recipe() {
        TerrainRecipe recipe;
        recipe.shore = Curve::Linear(-1, 0, 1, 0);
        recipe.rough = 0;
        recipe.land = {{.at = {{0, 0}}, .width = 40, .height = 12}};
        return recipe;
    }

    static int Drawn() {
        DrawCosts costs;
        DrawCosts::Counter = &costs;
        Draw();
        DrawCosts::Counter = nullptr;
        return costs.Sum().pieces;
    }

    Terrain ground;
};

TEST_F(HorizonTest, OnlyWhatAHillHidesIsNotDrawn) {
    struct Case {
        const char* what;
        Vec3 place;
        float side;
        bool isSeen;
    };
    for (Case c :
         {Case{"behind the hill", {0, 1, 60}, 2, false}, Case{"in front of it", {0, 1, -30}, 2, true},
          Case{"on top", {0, 13, 0}, 2, true}, Case{"beside it", {45, 1, 60}, 2, true},
          Case{"as high as a mountain", {0, 20, 60}, 40, true},
          Case{"wider than the hill", {0, 1, 60}, 120, true}}) {
        MeshRenderer& box = PutBox(Color::White, c.place, {c.side, 2, 2});
        EXPECT_EQ(Drawn(), c.isSeen ? 1 : 0) << c.what;
        box.SetEnabled(false);
        auto* many = Object::Create("many")->Add<InstancedRenderer>();
        many->SetMesh(box.GetMesh());
        many->SetPoses({Mat4::Pose(c.place, Quat::Identity, Vec3::One)});
        EXPECT_EQ(Drawn(), c.isSeen ? 1 : 0) << "one of many " << c.what;
        many->SetEnabled(false);
    }
}

TEST_F(HorizonTest, AViewerInTheGroundSeesEverything) {
    PutBox(Color::White, {0, 1, 60});
    camera->object.SetPosition({0, 5, 0});
    EXPECT_EQ(Drawn(), 1);
}
