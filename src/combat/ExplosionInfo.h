#pragma once
#include "engine/data/Record.h"
#include "engine/math/Vector.h"

class Template;

// Describes a blast. The template of each item that explodes has one.
struct ExplosionInfo {
    RECORD(ExplosionInfo)
    int Damage = 100;
    float DamageRadius = 3.5f, ForceRadius = 2.5f; // metres; beyond ForceRadius nothing happens
    float ItemForce = 1000;                        // newtons, for one step
    float BoatForce = 1000;                        // the same, for each collider of the boat
    float PlayerForce = 50;                        // on the body of a player who is killed
    bool HasUnderwaterExplosion = true; // a blast in the sea throws up fish and doesn't hurt swimmers
    Vec2 UnderwaterFishMinMax{3, 5};    // how many fish are thrown up; always fewer than the second number
    bool OnlyExplodeOnce = true;        // the item is destroyed by the blast

    std::string ExplosionParticleName = "Explosion", ExplosionSoundName = "Explosion_V";
    float ExplosionSoundVol = 1;
    float ScreenShakeAmount = 1000;
    Template* Debris = nullptr; // an Explosion, left behind after a blast on land
};
