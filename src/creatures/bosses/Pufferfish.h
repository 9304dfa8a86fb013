#pragma once
#include "creatures/StayWatch.h"
#include "creatures/bosses/BadGround.h"
#include "creatures/bosses/BossFish.h"

class AudioSource;

// The boss of the third island: a ball of spines that rolls after people, can't stop in time, and swells the more it is
// hurt. When half of its health is gone it boils over, and from then on leaves bad air where it rolls.
class Pufferfish : public BossFish {
    COMPONENT(Pufferfish, BossFish)
protected:
    void OnStart() override;
    void OnFrame() override;
    void OnStep() override;
    std::string_view CurClip() const override { return "Flap"; }
    void Move() override;
    void DamageOnCollision(Player& player, Vec3 point) override;

private:
    // ---- On every peer
    float WantedScale() const;
    void PlacePoison(Vec3 pos);
    ObserverCall<Vec3> ObserverPlacePoison{this, 5, &Pufferfish::PlacePoison, {.skipHost = true}};

    // ---- On the host
    void Roll();
    void JumpIfItMust(Vec3 way);
    void LayPoison();

    // ---- Template; metres and seconds. The second values hold after the rage.
    float _forceTowardsPlayer = 7, _forceTowardsPlayer2 = 9,
          _flyingForceTowardsPlayer = 3.5f; // accelerations
    float _velDamping = 2.5f,
          _velDamping2 = 1.75f;             // of the speed sideways; the less, the wider it overshoots
    float _swapTargetAfterHitChance = 0.7f; // that it goes for somebody at random next
    float _minYDiffForJump = 1.5f;
    float _stuckJumpRadius = 1, _stuckJumpTime = 2;
    float _startScale = 1.4f, _finalScale = 3; // with all of its health, and with none left
    float _poisonSpacing = 1.7f, _poisonDamageRadius = 0.9f, _poisonLingerTime = 4;
    Ref<AudioSource> _rollSource;
    float _maxRollVol = 1, _volLerpSpeed = 5;

    // ---- State
    BadGround _poison;
    Ref<Object> _face; // keeps its size
    float _scale = 1;  // as it is seen
    StayWatch _stay;
};
