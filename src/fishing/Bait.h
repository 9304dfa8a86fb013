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

// The end of a fishing line, which hangs from the tip of its rod as far as the line is out. The peer of the rod's holder
// simulates it, elsewhere the rod places it. Every peer notices when it falls into the water and how long it waits there
// for a bite; the host's clock is the one that counts.
class Bait : public Component {
    COMPONENT(Bait, Component)
public:
    const Ref<::FishingRod>& FishingRod() const { return _fishingRod; }
    void SetFishingRod(::FishingRod* rod);
    const BaitInfo* Info() const { return _info; }
    void SetBaitInfo(const BaitInfo* info);
    const Ref<Body>& Rig() const { return _rig; }

    // ---- Waiting for a bite
    static inline SessionStatic<std::vector<Ref<Bait>>> BaitsUnderWater; // of all rods in hands
    bool IsUnderWater() const { return _isUnderWater; }
    float TimeUnderWater() const { return _timeUnderWater; } // seconds that count
    void ResetTimeUnderWater() { _timeUnderWater = 0; }
    bool IsOutOfReach() const;                                         // it lies where nothing will come
    float RandomizedCatchTime() const { return _randomizedCatchTime; } // after which something bites

    // ---- What has bitten
    const Ref<Item>& ItemOnBait() const { return _itemOnBait; }             // as this peer shows it
    const Ref<Item>& ServerItemOnBait() const { return _serverItemOnBait; } // as the host knows at once
    // By the host before it spawns a catch; by the catch itself on every peer when it hears of its rod.
    void AddItemOnBait(Item* item, bool asServer);
    void OnRemoveBaitJoint(const Item* item); // nothing happens unless it hangs there

    // ---- Line
    float LineLength() const { return _lineLength; }
    void SetLineLength(float metres) { _lineLength = metres; }
    float JointForceMagnitude() const; // newtons, with which the line pulls
    void SetAirDrag(float drag) { _airDrag = drag; }
    void Launch(Vec3 position, Vec3 velocity, float lineLength);
    void Place(Vec3 position, Quat rotation); // at rest

protected:
    void OnCreate() override;
    void OnStep() override;
    void OnDisable() override;

private:
    void EstimateVelocity();
    void SetUnderWater(bool isUnderWater);
    void Wait();
    void Struggle();
    void TieTo(Item& item);

    // ---- Template
    Ref<MeshRenderer> _model;
    float _underWaterDrag = 6;

    // ---- State
    Ref<::FishingRod> _fishingRod;
    const BaitInfo* _info = nullptr;
    Ref<Body> _rig;
    Ref<SpringJoint> _joint;     // the line
    Ref<FixedJoint> _catchJoint; // of the item, on the holder's peer
    Ref<Item> _itemOnBait, _serverItemOnBait;
    float _lineLength = 1;
    float _airDrag = 0;
    Vec3 _velocity, _lastPosition; // also where others simulate it
    bool _isUnderWater = false;
    float _timeUnderWater = 0, _randomizedCatchTime = 0;
    float _untilStruggle = 0; // seconds, before the catch is heard again
};
