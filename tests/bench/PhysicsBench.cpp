#include "engine/core/World.h"
#include "engine/media/MeshData.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Time.h"
#include <benchmark/benchmark.h>
#include <btBulletDynamicsCommon.h>
#include <chrono>

static constexpr int Columns = 25, Rows = 40; // two triangles each
static constexpr int AwakeBodies = 200, RestingBodies = 300;

static std::shared_ptr<const MeshData> Hills() {
    auto mesh = std::make_shared<MeshData>();
    for (int row = 0; row <= Rows; row++)
        for (int column = 0; column <= Columns; column++) {
            auto x = static_cast<float>(column - Columns / 2) * 2, z = static_cast<float>(row - Rows / 2) * 2;
            mesh->vertices.push_back({.position = {x, std::sin(x * 0.3f) * std::cos(z * 0.2f), z}});
        }
    for (uint32_t row = 0; row < Rows; row++)
        for (uint32_t column = 0; column < Columns; column++) {
            uint32_t corner = row * (Columns + 1) + column, next = corner + Columns + 1;
            for (uint32_t index : {corner, next, corner + 1, corner + 1, next, next + 1})
                mesh->indices.push_back(index);
        }
    return mesh;
}

// So far apart that the bodies never touch; then both worlds below stay nearly the same.
static Vec3 PlaceOf(int body) {
    return {static_cast<float>(body % 16 - 8) * 2.5f, 2.0f + static_cast<float>(body % 3),
            static_cast<float>(body / 16 - 9) * 2.5f};
}

static std::vector<Body*> DropBoxes(int count) {
    Object::Create("hills")->Add<MeshCollider>()->SetMesh(Hills());
    std::vector<Body*> bodies;
    for (int i = 0; i < count; i++) {
        Object* object = Object::Create("box");
        object->SetPosition(PlaceOf(i));
        object->Add<BoxCollider>();
        bodies.push_back(object->Add<Body>());
    }
    return bodies;
}

namespace {
// The same bodies in the bare library.
struct RawWorld {
    RawWorld() {
        Add(0, &ground, {}, {0, 0, 0});
        btVector3 inertia;
        box.calculateLocalInertia(1, inertia);
        for (int i = 0; i < AwakeBodies; i++)
            Add(1, &box, inertia, {PlaceOf(i).x, PlaceOf(i).y, PlaceOf(i).z});
    }
    void Add(btScalar mass, btCollisionShape* shape, const btVector3& inertia, const btVector3& place) {
        bodies.push_back(std::make_unique<btRigidBody>(mass, nullptr, shape, inertia));
        btRigidBody& body = *bodies.back();
        body.setWorldTransform(btTransform(btQuaternion::getIdentity(), place));
        body.setActivationState(DISABLE_DEACTIVATION);
        body.setFriction(std::sqrt(0.6f));
        world.addRigidBody(&body);
    }

    std::shared_ptr<const MeshData> mesh = Hills();
    btTriangleIndexVertexArray triangles{static_cast<int>(mesh->indices.size() / 3),
                                         const_cast<int*>(reinterpret_cast<const int*>(mesh->indices.data())),
                                         3 * sizeof(int),
                                         static_cast<int>(mesh->vertices.size()),
                                         const_cast<float*>(&mesh->vertices[0].position.x),
                                         sizeof(MeshData::Vertex)};
    btBvhTriangleMeshShape ground{&triangles, true};
    btBoxShape box{{0.5f, 0.5f, 0.5f}};
    std::vector<std::unique_ptr<btRigidBody>> bodies;
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
};
} // namespace

template<class Work> static double Seconds(Work work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// "ratio" is what our step takes against the bare library: at most 1.15. Both run in turns, so that other load on
// the machine hits them alike.
static void TwoHundredAwakeBodies(benchmark::State& bench) {
    World world;
    for (Body* body : DropBoxes(AwakeBodies)) body->SetSleepSpeed(0);
    RawWorld raw;
    float step = Time::StepLength();
    for (int i = 0; i < 100; i++) {
        FrameLoop::Run(step);
        raw.world.stepSimulation(step, 0);
    }
    double ours = 0, theirs = 0;
    for (auto _ : bench) {
        ours += Seconds([&] { FrameLoop::Run(step); });
        theirs += Seconds([&] { raw.world.stepSimulation(step, 0); });
    }
    bench.counters["ratio"] = ours / theirs;
    bench.counters["raw_ms"] = benchmark::Counter(theirs * 1000, benchmark::Counter::kAvgIterations);
    bench.counters["ours_ms"] = benchmark::Counter(ours * 1000, benchmark::Counter::kAvgIterations);
}
BENCHMARK(TwoHundredAwakeBodies)->Unit(benchmark::kMillisecond);

// At most 0.1 ms.
static void ThreeHundredRestingBodies(benchmark::State& bench) {
    World world;
    std::vector<Body*> bodies = DropBoxes(RestingBodies);
    for (int i = 0; i < 1000; i++) FrameLoop::Run(Time::StepLength());
    for (auto _ : bench) FrameLoop::Run(Time::StepLength());
    bench.counters["awake"] =
        static_cast<double>(std::ranges::count_if(bodies, [](Body* body) { return !body->IsAsleep(); }));
}
BENCHMARK(ThreeHundredRestingBodies)->Unit(benchmark::kMicrosecond);
