#pragma once
#include "creatures/Creature.h"

class Animator;

// What it is seen to do; also triggers of its animator.
ENUM(FlightState, None, Searching, Diving, Flapping, FlappingUp)

// A gull. The host flies it (BirdManager.h) and tells the others where it is. When it dies it falls, and lets go of
// what it has stolen.
class Bird : public Creature {
    COMPONENT(Bird, Creature)
public:
    bool CanBeStored() const override { return IsDead(); }
    bool StaysWithHost() const override { return IsAlive() || Creature::StaysWithHost(); }

    // ---- For its flock, on the host
    float FlyHeigth() const { return _flyHeight; }
    bool IsIdlingRight() const { return _isIdlingRight; } // circles that way
    void InvertIdlingRight() { _isIdlingRight = !_isIdlingRight; }
    float Speed() const { return _speed; }
    void FlyOn(Vec3 direction, float speed, FlightState state); // for this frame

    Item* AttackingItem() const { return _attackingItem; } // that it dives for
    Item* CaughtItem() const { return _caughtItem; }       // that it carries
    void SetAttackingFood(Item* item) { _attackingItem = item; }
    void SetCaughtFood(); // it has got there

    // ---- On every peer
    static constexpr uint32_t TicksBetweenNews = 6;
    void TellPosition() { ObserverSetPos.Unreliable(object.Position(), _animState); }
    void GlideToServerPos();
    void Call(Vec2 secondsBetween); // each frame

protected:
    void OnCreate() override;
    void OnStep() override;
    void OnClientStart() override;
    void OnClientStop() override;
    void OnDeath(bool isNews) override;

private:
    void SetAnimState(FlightState to);
    void ReceivePos(Vec3 position, FlightState state);
    void RemoveFood();
    void CarryFood();

    ObserverCall<Vec3, FlightState> ObserverSetPos{this, 4, &Bird::ReceivePos, {.skipHost = true}};

    Ref<Object> _foodTarget; // where it holds what it carries

    Ref<Animator> _anim;
    FlightState _animState = FlightState::None;
    Vec3 _toldPos, _serverPos, _serverVelocity; // it flies on by itself until the next news
    double _timeOfNews = 0;
    float _flyHeight = 0, _speed = 0;
    bool _isIdlingRight = false;
    Ref<Item> _attackingItem, _caughtItem;
    float _timeUntilCall = 0;
};
