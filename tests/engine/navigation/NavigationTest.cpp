#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavMesh.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Frame.h"
#include <gmock/gmock.h>

namespace {
// A yard of 20 by 20 metres with a wall across it that leaves a gap on the right, and a roof that nobody can get on.
struct NavigationTest : testing::Test {
    World world;
    NavMesh* mesh;
    NavigationTest() {
        Box({0, -0.5f, 0}, {20, 1, 20});
        Box({-2, 1, 0}, {16, 2, 0.5f});
        Box({-7, 3, -7}, {4, 0.2f, 4});
        mesh = Object::Create("ground")->Add<NavMesh>();
        Frames(40);
    }
    static void Frames(int count) {
        for (int i = 0; i < count; i++) FrameLoop::Run(0.02f);
    }
    static void Box(Vec3 position, Vec3 size) {
        Object* object = Object::Create("box");
        object->SetPosition(position);
        object->Add<BoxCollider>()->SetSize(size);
    }
    static NavAgent* Agent(Vec3 position) {
        Object* object = Object::Create("agent");
        object->SetPosition(position);
        auto* agent = object->Add<NavAgent>();
        Frames(2);
        return agent;
    }
};
} // namespace

TEST_F(NavigationTest, WaysLeadAroundWallsAndNotOntoRoofs) {
    std::vector<Vec3> way = mesh->FindPath({-5, 0, -5}, {-5, 0, 5});
    ASSERT_GE(way.size(), 4u);
    EXPECT_GT(way[1].x, 6);
    EXPECT_LT(Distance(way.back(), {-5, 0, 5}), 0.2f);
    EXPECT_THAT(mesh->FindPath({5, 0, 5}, {-7, 3.1f, -7}), testing::IsEmpty());
    EXPECT_TRUE(mesh->FindPoint({-7, 3.5f, -7}, 1));
    EXPECT_FALSE(mesh->FindPoint({0, 5, 5}, 2));
    EXPECT_FALSE(mesh->FindPoint({-5, 0, 0}, 0.3f)) << "inside the wall";
}

TEST_F(NavigationTest, AgentsWalkStopAndArrive) {
    NavAgent* agent = Agent({-5, 0.5f, -5});
    ASSERT_TRUE(agent->IsOnMesh());
    agent->SetStoppingDistance(0.6f);
    EXPECT_FALSE(agent->SetDestination({50, 0, 0}));
    ASSERT_TRUE(agent->SetDestination({-5, 0, 5}));
    Frames(50);
    EXPECT_NEAR(agent->Velocity().Length(), 3.5f, 0.3f);
    EXPECT_LT(Angle(agent->object.Forward(), agent->Velocity()), 5);
    EXPECT_GT(agent->RemainingDistance(), 15);
    agent->SetStopped(true);
    Frames(50);
    EXPECT_LT(agent->Velocity().Length(), 0.01f);
    agent->SetStopped(false);
    Frames(600);
    EXPECT_TRUE(agent->HasArrived());
    EXPECT_LT(Distance(agent->object.Position(), {-5, 0, 5}), 0.7f);
    agent->object.SetPosition({8, 0, 8});
    Frames(2);
    EXPECT_LT(Distance(agent->object.Position(), {8, 0, 8}), 0.2f);
}

TEST_F(NavigationTest, AgentsKeepOutOfEachOthersWay) {
    NavAgent* a = Agent({0, 0, 2});
    NavAgent* b = Agent({0, 0, 9});
    a->SetDestination({0, 0, 9});
    b->SetDestination({0, 0, 2});
    float nearest = 100;
    for (int i = 0; i < 300; i++) {
        Frames(1);
        nearest = std::min(nearest, Distance(a->object.Position(), b->object.Position()));
    }
    EXPECT_GT(nearest, 0.5f);
    EXPECT_TRUE(a->HasArrived() && b->HasArrived());
}

TEST_F(NavigationTest, NewWallsCountAfterRebuildingAndAgentsOutliveTheGround) {
    NavAgent* agent = Agent({5, 0, 5});
    EXPECT_TRUE(agent->CanReach({5, 0, -5}));
    Box({7, 1, 0}, {6, 2, 0.5f});
    mesh->Rebuild();
    Frames(40);
    EXPECT_TRUE(agent->IsOnMesh());
    EXPECT_FALSE(agent->CanReach({5, 0, -5}));
    Destroy(&mesh->object);
    Frames(2);
    EXPECT_FALSE(agent->IsOnMesh() || agent->SetDestination({}));
    EXPECT_EQ(NavMesh::Current(), nullptr);
}
