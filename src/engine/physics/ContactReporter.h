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

// Finds out which colliders touch after a step and tells the components that listen, in an order that is the same in
// every run. Pairs that nobody listens to cost next to nothing.
class ContactReporter {
public:
    // For each pair of which one is a trigger, as long as their boxes overlap.
    void CheckTrigger(const btBroadphaseProxy& a, const btBroadphaseProxy& b);
    void CollectContacts(btDispatcher& dispatcher);
    // Tells what has begun and ended since the last step.
    void Compare();
    void Report();

private:
    enum class Phase : uint8_t { Begin, Stay, Rest, End };
    struct Touch {
        uint64_t key; // the numbers of both sides, the smaller one in front
        Ref<Collider> a, b;
        bool isTrigger;
        Phase phase = Phase::Begin;
        bool isFirm = true; // else just close, which is enough for contacts that exist
        Vec3 point, normal; // away from b
        Vec3 velocity;      // of a against b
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
