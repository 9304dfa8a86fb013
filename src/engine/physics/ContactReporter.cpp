#include "engine/physics/ContactReporter.h"
#include "engine/physics/Contact.h"
#include "engine/physics/PhysicsState.h"
#include "engine/physics/ShapeMath.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Layers.h"
#include <algorithm>

// A contact only begins when the surfaces are closer than this (m): surfaces that rest on each other come apart by tiny
// amounts all the time.
static constexpr float FirmDistance = 0.005f;

// ---- Who listens

static bool Hears(const Object& object, Hook hook) {
    for (const Component* component : object.Components())
        if (component->GetType().Has(hook)) return true;
    return false;
}

static bool Hears(const ColliderState& state, Hook hook) {
    const Object& own = state.collider.object;
    return Hears(own, hook) ||
           (state.body && &state.body->body.object != &own && Hears(state.body->body.object, hook));
}

// ---- What touches

ContactReporter::Touch ContactReporter::Between(const ColliderState& a, const ColliderState& b) {
    Touch touch{uint64_t{a.id} << 32 | b.id, &a.collider, &b.collider};
    touch.isTrigger = a.collider.IsTrigger() || b.collider.IsTrigger();
    return touch;
}

bool ContactReporter::Touch::IsValid() const {
    return a && b && a->IsRunning() && b->IsRunning() && ColliderState::Of(*a).id == key >> 32 &&
           ColliderState::Of(*b).id == static_cast<uint32_t>(key);
}

static bool Overlap(const ColliderState& a, const ColliderState& b) {
    if (!a.shape->isConvex()) return b.shape->isConvex() && Overlap(b, a);
    return Overlaps(static_cast<btConvexShape&>(*a.shape), a.WorldPose(), *b.shape, b.WorldPose());
}

void ContactReporter::CheckTrigger(const btBroadphaseProxy& a, const btBroadphaseProxy& b) {
    const PhysicsState& state = PhysicsState::Get();
    auto isRestless = [&](const btBroadphaseProxy& side) {
        return state.IsRestless(*static_cast<btCollisionObject*>(side.m_clientObject));
    };
    if (!isRestless(a) && !isRestless(b)) return; // neither has moved: the last step's contact goes on
    ForEachCollider(a, [&](const ColliderState& first) {
        ForEachCollider(b, [&](const ColliderState& second) {
            if (!LayersMeet(first, second) || (!Hears(first, Hook::Trigger) && !Hears(second, Hook::Trigger)))
                return;
            if (Overlap(first, second))
                _found.push_back(first.id < second.id ? Between(first, second) : Between(second, first));
        });
    });
}

void ContactReporter::CollectContacts(btDispatcher& dispatcher) {
    const PhysicsState& state = PhysicsState::Get();
    for (int i = 0; i < dispatcher.getNumManifolds(); i++) {
        const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
        const btCollisionObject &first = *manifold.getBody0(), &second = *manifold.getBody1();
        if (!state.IsRestless(first) && !state.IsRestless(second)) continue;
        const ColliderState *a = nullptr, *b = nullptr;
        bool isHeard = false;
        for (int j = 0; j < manifold.getNumContacts(); j++) {
            const btManifoldPoint& point = manifold.getContactPoint(j);
            const ColliderState& ownA = ColliderAt(first, point, true);
            const ColliderState& ownB = ColliderAt(second, point, false);
            if (std::exchange(a, &ownA) != &ownA || std::exchange(b, &ownB) != &ownB)
                isHeard = Hears(ownA, Hook::Contact) || Hears(ownB, Hook::Contact);
            if (isHeard) AddContact(ownA, ownB, point);
        }
    }
}

void ContactReporter::AddContact(const ColliderState& a, const ColliderState& b,
                                 const btManifoldPoint& point) {
    float sign = a.id < b.id ? 1 : -1; // Bullet's normal points away from b
    Touch touch = a.id < b.id ? Between(a, b) : Between(b, a);
    btVector3 place = (point.getPositionWorldOnA() + point.getPositionWorldOnB()) / 2;
    auto velocity = [&](const ColliderState& side) {
        return side.body ? side.body->VelocityBefore(place) : Vec3::Zero;
    };
    touch.isFirm = point.getDistance() < FirmDistance || point.getAppliedImpulse() > 0;
    touch.point = FromBullet(place);
    touch.normal = FromBullet(point.m_normalWorldOnB) * sign;
    touch.velocity = (velocity(a) - velocity(b)) * sign;
    touch.impulse = point.getAppliedImpulse();
    _found.push_back(touch);
}

// Two colliders may touch at several points. Only the point with the strongest push is reported.
void ContactReporter::MergeDoubles() {
    std::sort(_found.begin(), _found.end(), [](const Touch& x, const Touch& y) {
        return x.key != y.key ? x.key < y.key : x.impulse > y.impulse;
    });
    size_t kept = 0;
    for (const Touch& touch : _found) {
        if (kept && _found[kept - 1].key == touch.key) {
            _found[kept - 1].isFirm |= touch.isFirm;
        } else {
            _found[kept++] = touch;
        }
    }
    _found.erase(_found.begin() + static_cast<ptrdiff_t>(kept), _found.end());
}

static bool Rests(const Collider& collider) {
    const ColliderState& state = ColliderState::Of(collider);
    return !PhysicsState::Get().IsRestless(state.IsSolidPart() ? state.body->rigid : state.object);
}

void ContactReporter::Compare() {
    MergeDoubles();
    _current.clear();
    auto found = _found.begin();
    auto takeNew = [&](uint64_t before) {
        for (; found != _found.end() && found->key < before; ++found)
            if (found->isFirm) _current.push_back(*found);
    };
    for (Touch& last : _last) {
        takeNew(last.key);
        if (found != _found.end() && found->key == last.key) {
            found->phase = Phase::Stay;
            _current.push_back(*found++);
        } else if (last.IsValid()) {
            bool rests = Rests(*last.a) && Rests(*last.b);
            last.phase = !rests ? Phase::End : last.isTrigger ? Phase::Stay : Phase::Rest;
            _current.push_back(last);
        }
    }
    takeNew(UINT64_MAX);
    _found.clear();
}

// ---- Telling

void ContactReporter::Report() {
    for (const Touch& touch : _current) {
        if (touch.phase == Phase::Rest) continue;
        // Hooks may destroy or switch off anything, so each side is checked before it is told.
        if (touch.IsValid()) TellSide(touch, *touch.a, *touch.b, 1);
        if (touch.IsValid()) TellSide(touch, *touch.b, *touch.a, -1);
    }
    std::erase_if(_current, [](const Touch& touch) { return touch.phase == Phase::End; });
    std::swap(_last, _current);
}

void ContactReporter::TellSide(const Touch& touch, Collider& own, Collider& other, float sign) {
    const BodyState *body = ColliderState::Of(own).body, *otherBody = ColliderState::Of(other).body;
    Contact contact{other,
                    otherBody ? &otherBody->body : nullptr,
                    otherBody ? otherBody->body.object : other.object,
                    touch.point,
                    touch.normal * sign,
                    touch.velocity * sign};
    Object& bodyObject = body ? body->body.object : own.object;
    TellObject(touch, own.object, contact);
    if (&bodyObject != &own.object && touch.IsValid()) TellObject(touch, bodyObject, contact);
}

void ContactReporter::TellObject(const Touch& touch, Object& object, const Contact& contact) {
    for (size_t i = 0; i < object.Components().size(); i++) {
        Component& component = *object.Components()[i];
        if (!component.IsRunning() ||
            !component.GetType().Has(touch.isTrigger ? Hook::Trigger : Hook::Contact))
            continue;
        try {
            switch (touch.phase) {
            case Phase::Begin:
                touch.isTrigger ? component.OnTriggerEnter(contact.other) : component.OnContactBegin(contact);
                break;
            case Phase::Stay:
                touch.isTrigger ? component.OnTriggerStay(contact.other) : component.OnContactStay(contact);
                break;
            case Phase::End:
                touch.isTrigger ? component.OnTriggerExit(contact.other) : component.OnContactEnd(contact);
                break;
            case Phase::Rest:
                break;
            }
        } catch (...) {
            ReportFailure(&component, touch.isTrigger ? "a trigger hook" : "a contact hook");
        }
    }
}
