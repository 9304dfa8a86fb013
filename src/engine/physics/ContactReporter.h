#pragma once
// For the sources of this folder only.

#include "engine/core/Ref.h"
#include "engine/math/Vector.h"
#include <vector>

class btDispatcher;
class btManifoldPoint;
class Collider;
class Object;
struct btBroadphaseProxy;
struct ColliderState;
struct Contact;

// Finds the colliders that touch after a step, and tells the components that have contact or trigger hooks. The order
// is the same in every run. Pairs that no component listens to cost next to nothing.
class ContactReporter {
public:
    // Called for each pair with a trigger in it, as long as the boxes of both overlap.
    void CheckTrigger(const btBroadphaseProxy& a, const btBroadphaseProxy& b);
    void CollectContacts(btDispatcher& dispatcher);
    // Tells what has begun and ended since the last step.
    void Compare();
    void Report();

private:
    enum class Phase : uint8_t { Begin, Stay, Rest, End };
    struct Touch {
        uint64_t key; // the ids of both sides, the smaller one first
        Ref<Collider> a, b;
        bool isTrigger;
        Phase phase = Phase::Begin;
        bool isFirm = true; // false if they are only close: that keeps up a contact, but doesn't begin one
        Vec3 point, normal; // away from b
        Vec3 velocity;      // of a relative to b
        float impulse = 0;

        bool IsValid() const;
    };

    static Touch Between(const ColliderState& a, const ColliderState& b);
    void AddContact(const ColliderState& a, const ColliderState& b, const btManifoldPoint& point);
    void MergeDoubles();
    static void TellSide(const Touch& touch, Collider& own, Collider& other, float sign);
    static void TellObject(const Touch& touch, Object& object, const Contact& contact);

    std::vector<Touch> _found, _last, _current;
};
