#pragma once
#include "engine/graphics/Material.h"
#include "engine/recipes/Mesh.h"
#include "engine/scene/Layers.h"

// Where particles begin, around the object's forward direction.
ENUM(ParticleShape, Point, Ball, HalfBall, Cone, Ring, Box)

struct ParticleBurst {
    RECORD(ParticleBurst)
    float at = 0; // seconds after the start
    int count = 10;
};

// What an effect is made of, from a file like Particles/WaterSplash.particles.json. Pairs of numbers are the least and
// the most, of which each particle gets something between.
class ParticlePlan : public Asset {
    RECORD_ASSET(ParticlePlan, ".particles.json")
public:
    std::string base; // another plan; this one tells what is different

    float duration = 1; // seconds in which particles are made
    bool loops = false;
    float rate = 0; // a second
    std::vector<ParticleBurst> bursts;
    int most = 300; // at the same time

    ParticleShape shape = ParticleShape::Point;
    float radius = 0.1f, angle = 25; // metres, degrees that a cone opens to each side
    Vec3 box = Vec3::One;

    Vec2 life{0.5f, 1}, speed{1, 2}, size{0.1f, 0.2f};
    Vec2 turn{0, 360}, spin;               // degrees, degrees a second
    Vec3 push;                             // a speed in the world that all of them get
    float gravity = 0, drag = 0, rise = 0; // rise: how fast the air carries them upwards
    float swirl = 0;                       // how much they stray on their way
    Curve sizeOver = Curve::Constant(1);   // over their life, 0 to 1
    std::vector<Color> colors;             // one of them for each particle
    Gradient colorOver;

    float stretch = 0;    // how many seconds of its way a particle covers
    Mesh* mesh = nullptr; // in place of puffs
    Material* material = nullptr;

    LayerMask collides{}; // with what
    float bounce = 0.3f;  // the part of its speed that it keeps
    bool diesOnHit = false;
};
