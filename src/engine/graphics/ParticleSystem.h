#pragma once
#include "engine/core/Event.h"
#include "engine/graphics/ParticlePlan.h"
#include "engine/graphics/Renderer.h"
#include "engine/math/Random.h"

// Makes the particles of a plan where its object is. Those that are under way stay in the world when it moves.
class ParticleSystem : public Renderer {
    COMPONENT(ParticleSystem, Renderer)
public:
    // From the start, along with all other ones below this object.
    void Play();
    // Makes no more of them, and lets those under way finish.
    void Stop();
    bool IsMaking() const { return _isMaking; }
    // Also while there are still some under way.
    bool IsPlaying() const;
    // Some more at once, playing or not.
    void Emit(int count);
    void Clear();

    const ParticlePlan* Plan() const { return _plan; }
    void SetPlan(const ParticlePlan* plan);
    // In place of that of the plan.
    void SetRadius(float radius) { _radius = radius; }

    // A particle has hit something: the object, where, and how fast the particle was.
    Event<Object&, Vec3, Vec3> OnHit;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;
    Bounds GetBounds() const override;
    bool IsInWorldSpace() const override { return true; }
    void Draw(DrawList& list) override;

private:
    struct Particle {
        Vec3 position, velocity;
        float age, life, size, turn, spin;
        Color color;
    };
    struct Meeting {
        Ref<Object> object;
        Vec3 place, velocity;
    };
    void Start();
    void MakeDue(float seconds);
    void Make();
    void Move(Particle& particle, float seconds);
    void Collide(Particle& particle, Vec3 from);
    void DrawPuffs(DrawList& list);

    ParticlePlan* _plan = nullptr;
    bool _playOnEnable = false;

    bool _isMaking = false;
    float _time = 0, _owed = 0, _radius = 0;
    Random _random;
    std::vector<Particle> _particles;
    std::vector<Meeting> _hits; // of this frame
};
