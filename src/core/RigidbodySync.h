#pragma once
#include "core/Playback.h"
#include "engine/math/Pose.h"
#include "engine/net/NetComponent.h"
#include <optional>

class Body;
class Item;
struct Contact;

// Which turn of the jointed parts the others are told: about one axis, or all of it.
ENUM(HingeDirection, X, Y, Z, All)

// Where a thing was, in the boat's space while it is aboard.
struct BodyPose {
    Vec3 position;
    Quat rotation;
    uint32_t tick = 0; // when
    bool onBoat = false;
    bool isLast = false; // until it moves again: this one must arrive
    // At most one of them, for things with jointed parts.
    std::optional<std::vector<float>> hingeAngles;
    std::optional<std::vector<Quat>> hingeRots;
    uint32_t number = 0; // among all that its sender has told of the thing

    auto Wire() { return std::tie(position, rotation, tick, onBoat, isLast, hingeAngles, hingeRots, number); }
};

// What moves a thing on this peer.
enum class MovedBy : uint8_t {
    Nothing,   // it is frozen where it is
    Hands,     // its holder has it at a fixed place before the eyes
    Waves,     // it floats, and every peer lets it ride by itself
    Physics,   // this peer simulates it and tells the others
    OtherPeer, // another peer does; here it glides after what was told
};

// Keeps a thing that can move in the same place for everyone. Stands beside the Item and its Body.
//
// One peer at a time simulates it and tells the others while it moves. There it glides after what was told; it pushes
// what is in its way, but nothing moves it. The host decides whose turn it is: the holder's for what is held, else that
// of who touched it last, who gives it back when it has come to rest. Who touches it has it at once and tells the host;
// what the host says counts.
class RigidbodySync : public NetComponent {
    COMPONENT(RigidbodySync, NetComponent)
public:
    bool IsSimulatedLocal() const { return _isSimulatedLocal; }
    Connection SyncedSimulator() const { return _syncedSimulator; }
    bool IsFloating() const { return _isFloating; } // every peer lets it ride on the waves by itself
    // It is where it was told to be last.
    bool HasArrived() const { return _isSimulatedLocal || !_received || _hasArrived; }
    // In the world, also when the pose is relative to the boat.
    static Vec3 PlaceOf(const BodyPose& pose);
    static Quat RotationOf(const BodyPose& pose);
    bool IsStationary() const;
    bool IsSendingUpdates() const { return _isSendingUpdates; }
    bool RecentlyStartedSimulation() const;
    Vec3 FakeVelocity() const; // as it is seen, also where others simulate it

    // From now on this peer moves it, unless it may not.
    void StartSimulateLocal();
    // The same, at another place and at rest.
    void StartSimulateLocal(Vec3 position, Quat rotation);
    // Gives up what the host hasn't confirmed.
    void ReconcileSimulation();
    void TeleportToPosRot(Vec3 position, Quat rotation);
    void ZeroVelocity();
    // Holds it where it is; once permanently, nothing frees it any more.
    void Freeze(bool frozen, bool permanent = false);
    // Its holder has it at a fixed place before the eyes, on every peer: nobody simulates it or tells where it is.
    void SetCarried(bool carried);
    // Shows it on the way from where it is to a place, 1 being there.
    void SetOverride(float percent, Vec3 position);
    // One of its bodies touches something.
    void OnCollision(const Contact& contact);

    // ---- For the boat
    bool OnBoat() const { return _onBoat; }
    void SetBoat(bool onBoat) { _onBoat = onBoat; }
    // Carries it along: how the boat moved and turned about its centre in this frame.
    void AddBoatPos(Vec3 movePos, Quat moveRot, Vec3 center);

    // It has come to rest on the water.
    void StartFloating();

    // ---- Host only
    void ServerSetSyncedSimulator(Connection to);
    void ServerHandOver(Connection to); // as a client has asked
    void ServerSetPosRot(Connection from, BodyPose pose);

    // Called after each network tick.
    void AfterTick();

protected:
    void OnCreate() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnServerStart() override;
    void OnClientStart() override;

private:
    void OnSimulatorChange(const Connection&, const Connection&, bool asServer);
    void OnFloatingChange(bool, bool, bool asServer);
    void ReceivePosRot(Connection from, BodyPose pose);

    MovedBy Mover() const;
    void ToggleSimulation(bool isLocal);
    void UpdateBodies();
    bool IsPushedFromHere(const Contact& contact) const;

    BodyPose& ReadPose();
    void ReadHinges(BodyPose& pose) const;
    bool IsAsTold(const BodyPose& pose) const;
    void Report();
    bool IsHardlySeen() const;
    void TellObservers(Connection from, BodyPose& pose);
    bool MayRest() const;
    void GiveBack();

    bool IsOvertaken(Connection sender, const BodyPose& pose);
    void TakePosRot(BodyPose pose);
    void EstimateVelocity(const BodyPose& next);
    void Follow();
    void TurnHinges(float share);

    HingeDirection _hingeDirection = HingeDirection::X;

    Ref<Item> _item;
    Ref<Body> _rig;
    std::vector<Ref<Body>> _hinges; // all other bodies of the thing
    std::vector<Vec3> _hingePlaces; // in the space of what they hang on

    Sync<bool> _isFloating{this, 0, false, &RigidbodySync::OnFloatingChange};
    Sync<Connection> _syncedSimulator{this, 1, {}, &RigidbodySync::OnSimulatorChange};
    ObserverCall<Connection, BodyPose> ObserverSetServerPosRot{
        this, 0, &RigidbodySync::ReceivePosRot, {.skipHost = true}};

    bool _isSimulatedLocal = false;
    bool _hasClaimed = false; // and the host hasn't said anything about it yet
    uint32_t _simulationChangedTick = 0;
    uint32_t _toldNumber = 0, _heardNumber = 0; // of the last pose
    Connection _heardFrom;
    bool _isFrozen = false, _isPermaFrozen = false;
    bool _isCarried = false;
    bool _onBoat = false;

    // ---- While it is simulated here
    BodyPose _told; // last
    BodyPose _pose; // read in each tick; kept for the memory of its lists
    double _timeTold = 0;
    bool _isSendingUpdates = false;

    // ---- While it isn't
    std::optional<BodyPose> _received; // last
    Playback<Pose> _playback{0.25};    // in the boat's space while _received is
    bool _hasArrived = false;
    std::optional<Pose> _boatPose;            // in the boat's space, while it is shown aboard
    double _timeOfServerResponse = 0;         // when it was taken from this peer
    Vec3 _fakeVelocity, _fakeAngularVelocity; // between the last two poses
    float _overridePercent = 0;
    Vec3 _overridePos;
};
