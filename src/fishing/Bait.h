#pragma once
#include "engine/core/World.h"
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"

class BaitInfo;
class Body;
class FishingRod;
class FixedJoint;
class Item;
class MeshRenderer;
class SpringJoint;

// The hook at the end of a fishing line. It hangs from the rod's tip, as far away as the line is long. The peer of the
// rod's holder simulates it; on other peers the rod places it. Every peer measures how long the bait has waited in the
// water for a bite, but only the host's time counts.
class Bait : public Component {
    COMPONENT(Bait, Component)
public:
    const Ref<::FishingRod>& FishingRod() const { return _fishingRod; }
    void SetFishingRod(::FishingRod* rod);
    const BaitInfo* Info() const { return _info; }
    void SetBaitInfo(const BaitInfo* info);
    const Ref<Body>& Rig() const { return _rig; }

    // ---- Waiting for a bite
    // of all rods that are in somebody's hands
    static inline SessionStatic<std::vector<Ref<Bait>>> BaitsUnderWater;
    bool IsUnderWater() const { return _isUnderWater; }
    float TimeUnderWater() const { return _timeUnderWater; } // seconds that count towards a bite
    void ResetTimeUnderWater() { _timeUnderWater = 0; }
    bool MustBeDragged() const; // nothing bites while the bait is at rest
    bool IsOutOfReach() const;  // the bait lies where nothing bites
    float RandomizedCatchTime() const { return _randomizedCatchTime; } // seconds until something bites

    // ---- The item on the hook
    const Ref<Item>& ItemOnBait() const { return _itemOnBait; }             // as shown on this peer
    const Ref<Item>& ServerItemOnBait() const { return _serverItemOnBait; } // the host knows it earlier
    // Called by the host before it spawns a catch, and on every peer by the catch itself when it learns of its rod.
    void AddItemOnBait(Item* item, bool asServer);
    void OnRemoveBaitJoint(const Item* item); // does nothing if the item isn't on this hook

    // ---- Line
    float LineLength() const { return _lineLength; }
    void SetLineLength(float metres) { _lineLength = metres; }
    float JointForceMagnitude() const; // newtons with which the line pulls
    void SetAirDrag(float drag) { _airDrag = drag; }
    void Launch(Vec3 position, Vec3 velocity, float lineLength);
    void Place(Vec3 position, Quat rotation); // without any speed

protected:
    void OnCreate() override;
    void OnStep() override;
    void OnDisable() override;

private:
    void EstimateVelocity();
    void SetUnderWater(bool isUnderWater);
    void Wait();
    void Struggle();
    void LiftOffGround(float catchLength);
    void TieTo(Item& item);

    // ---- Template
    Ref<MeshRenderer> _model;
    float _underWaterDrag = 6;

    // ---- State
    Ref<::FishingRod> _fishingRod;
    const BaitInfo* _info = nullptr;
    Ref<Body> _rig;
    Ref<SpringJoint> _joint;     // the line
    Ref<FixedJoint> _catchJoint; // holds the catch, on the peer of the rod's holder
    Ref<Item> _itemOnBait, _serverItemOnBait;
    float _lineLength = 1;
    float _airDrag = 0;
    Vec3 _velocity, _lastPosition; // also measured where another peer simulates the bait
    bool _isUnderWater = false;
    float _timeUnderWater = 0, _randomizedCatchTime = 0;
    float _untilStruggle = 0; // seconds, before the catch is heard again
};
