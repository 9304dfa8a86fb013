#pragma once
#include "combat/WeaponInfo.h"
#include "creatures/Bird.h"

// The boss of the fourth island. Comes for the tuna that was left for it, then circles over the players and bombards them.
// Now and then it stops in the air, screams, and dives at one of them: it can't turn any more when it is near.
class Albatross : public Creature {
    COMPONENT(Albatross, Creature)
public:
    void SetStartingTargetItem(Item* item); // host only; nobody may take it from the bird

protected:
    void OnCreate() override;
    void OnStep() override;
    void OnServerStop() override;
    void OnDeath(bool isNews) override;

private:
    // ---- On the host
    void Search();
    void Cruise();
    void Dive();
    void TakeLure();
    void Fly(Vec3 way, float turn, float speed); // for one step
    void ChangeState(FlightState to);
    Routine Poop();

    // ---- On every peer
    void OnAnimStateChange(const FlightState& previous, const FlightState& next, bool asServer);
    void PoopEffects();
    ObserverCall<> ObserverPoopEffects{this, 4, &Albatross::PoopEffects};

    // ---- Template; metres and seconds
    int _meleeDamage = 35;
    float _damageRange = 2.2f;
    Vec2 _attackIntervalMinMax{3, 6};
    float _flyHeight = 13;  // over the players
    float _homeRadius = 12; // of its circles
    float _defaultFlySpeed = 9, _attackingTargetSpeed = 19, _acceleration = 16;
    float _horizontalSpeed = 1.6f,
          _attackingHorizontalSpeed = 5; // of the way to its goal that it turns in a second
    float _closeToTargetDist = 7;        // where it can't turn any more
    float _hoverTime = 0.9f;             // before it dives
    Vec2 _poopTimerMinMax{4, 8};
    int _poopCount = 5; // each time one for everybody
    float _poopRate = 0.2f, _poopSpread = 0.12f, _poopSpeed = 17;
    WeaponInfo _poopInfo;

    // ---- State
    Sync<FlightState> _animState{this, 11, FlightState::None, &Albatross::OnAnimStateChange};
    Ref<Animator> _anim;

    Ref<Item> _startingTargetItem;
    Ref<Player> _targetPlayer;
    float _timeInState = 0, _untilAttack = 4, _untilPoop = 5;
    Vec3 _heading, _home;
    float _curSpeed = 0;
    bool _isIdlingRight = true;
};
