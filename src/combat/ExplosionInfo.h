#pragma once
#include "engine/data/Record.h"
#include "engine/math/Vector.h"

class Template;

// What a blast is like, from the template of what explodes.
struct ExplosionInfo {
    RECORD(ExplosionInfo)
    int Damage = 100;
    float DamageRadius = 3.5f, ForceRadius = 2.5f; // metres; nothing happens beyond the latter
    float ItemForce = 1000;                     // newtons in one step
    float BoatForce = 1000;                     // newton seconds
    float PlayerForce = 50;                     // of the body of who dies by it
    bool HasUnderwaterExplosion = true;         // in the sea it throws up fish, and spares swimmers
    Vec2 UnderwaterFishMinMax{3, 5};            // that many, without the latter
    bool OnlyExplodeOnce = true;                // and is gone

    std::string ExplosionParticleName = "Explosion", ExplosionSoundName = "Explosion_V";
    int ExplosionSounds = 3; // numbered ones of that name; 0: the name is the sound's own
    float ExplosionSoundVol = 2.5f;
    float ScreenShakeAmount = 1000;
    Template* Debris = nullptr; // what is left of it on land: an Explosion
};
