#include "core/RigidbodySync.h"
#include "core/GameInfo.h"
#include "core/PlayerManager.h"
#include "core/Server.h"
#include "core/VantelUtils.h"
#include "engine/math/Math.h"
#include "engine/net/Network.h"
#include "engine/physics/Body.h"
#include "engine/physics/Contact.h"
#include "engine/scene/Time.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerMovement.h"

FIELDS(RigidbodySync, _hingeDirection)

// Ticks after which a thing at rest goes back to the host, and a claim that the host hasn't confirmed is given up.
static constexpr uint32_t RecentTicks = 50, ClaimTicks = 30;
// A pose that differs less from the last one told isn't worth a message.
static constexpr float StillDistance = 0.001f, StillDegrees = 0.1f;
static constexpr float JumpDistance = 5;         // further away than this it doesn't glide
static constexpr float PushingSpeed = 0.3f;      // of players; slower ones only lean against things
static constexpr float VelocitySmoothing = 0.3f; // share of what the last frame showed

void RigidbodySync::OnCreate() {
    _item = Get<Item>();
    _rig = Get<Body>();
    for (Body* body : object.AllInChildren<Body>())
        if (body != _rig) _hinges.push_back(body);
    _told = {object.Position(), object.Rotation()};
    UpdateBodies();
}

void RigidbodySync::OnServerStart() { ServerSetSyncedSimulator(Network::LocalConnection()); }

// ---- Who simulates it

void RigidbodySync::StartSimulateLocal() {
    if (_isFrozen || !(IsServer() || IsClient())) return;
    if (!IsServer() && (!Server::Instance || _item->StaysWithHost())) return;
    _simulationChangedTick = Network::Tick();
    if (IsServer()) {
        ServerHandOver(Network::LocalConnection());
    } else if (!_isSimulatedLocal) {
        Server::Instance->SetSyncedSimulator(_item, Network::LocalConnection());
        _hasClaimed = true;
        ToggleSimulation(true);
    }
}

void RigidbodySync::StartSimulateLocal(Vec3 position, Quat rotation) {
    StartSimulateLocal();
    if (!_isSimulatedLocal) return;
    ZeroVelocity();
    TeleportToPosRot(position, rotation);
}

bool RigidbodySync::RecentlyStartedSimulation() const {
    return Network::Tick() - _simulationChangedTick <= RecentTicks;
}

void RigidbodySync::ServerSetSyncedSimulator(Connection to) {
    if (Player* holder = _item->SyncedHolder())
        to = holder->Owner();
    else if (_item->StaysWithHost())
        to = Network::LocalConnection();
    _syncedSimulator = to;
}

void RigidbodySync::ServerHandOver(Connection to) {
    if (_isFrozen) return;
    _isFloating = false;
    ServerSetSyncedSimulator(to);
}

void RigidbodySync::OnSimulatorChange(const Connection&, const Connection&, bool asServer) {
    if (asServer != IsServer()) return;
    _simulationChangedTick = Network::Tick();
    ReconcileSimulation();
}

void RigidbodySync::ReconcileSimulation() {
    _hasClaimed = false;
    ToggleSimulation(SyncedSimulator() == Network::LocalConnection());
}

void RigidbodySync::ToggleSimulation(bool isLocal) {
    if (isLocal == _isSimulatedLocal) return UpdateBodies();
    _isSimulatedLocal = isLocal;
    _isSendingUpdates = isLocal;
    if (!isLocal) _timeOfServerResponse = Time::Now();
    UpdateBodies();
    if (!isLocal || _rig->IsKinematic()) return;
    // It goes on as it was seen to move.
    _rig->SetVelocity(_fakeVelocity);
    _rig->SetAngularVelocity(_fakeAngularVelocity);
    for (const Ref<Body>& hinge : _hinges) hinge->SetVelocity(_fakeVelocity);
}

void RigidbodySync::OnFloatingChange(const bool&, const bool&, bool asServer) {
    if (asServer != IsServer()) return;
    _simulationChangedTick = Network::Tick();
    UpdateBodies();
}

// Physics moves it here alone, and only while nothing else does.
void RigidbodySync::UpdateBodies() {
    bool isFree = _isSimulatedLocal && !_isFrozen && (!_isFloating || _hasClaimed);
    auto update = [&](Body& body) {
        body.SetInterpolated(isFree || _isFloating);
        if (body.IsKinematic() == isFree) body.SetKinematic(!isFree);
    };
    update(*_rig);
    for (const Ref<Body>& hinge : _hinges) update(*hinge);
}

void RigidbodySync::Freeze(bool frozen, bool permanent) {
    _isPermaFrozen |= permanent;
    _isFrozen = frozen || _isPermaFrozen;
    UpdateBodies();
}

// ---- What touches it

void RigidbodySync::OnCollision(const Contact& contact) {
    if (_isFrozen || _item->Holder() || _item->IsCarriedByBird()) return;
    _item->OnCollision(contact);
    if ((!_isSimulatedLocal || _isFloating) && IsPushedFromHere(contact)) StartSimulateLocal();
}

bool RigidbodySync::IsPushedFromHere(const Contact& contact) const {
    if (const Player* player = PlayerManager::GetPlayerFromBodyPart(&contact.otherObject))
        return player->IsOwner() && player->Movement()->VelMagSqr() > PushingSpeed * PushingSpeed;
    if (const Item* other = ItemManager::Get(contact)) {
        const RigidbodySync& sync = *other->RigidbodySync();
        if (other == _item || !sync._isSimulatedLocal) return false;
        return other->Holder() ? other->Holder()->IsOwner() : !sync.IsStationary();
    }
    return IsServer() && contact.otherObject.Tag() == "Boat" && !_onBoat;
}

// ---- Moving it

bool RigidbodySync::IsStationary() const {
    return VantelUtils::CheckIfStationary(*_rig) &&
           std::all_of(_hinges.begin(), _hinges.end(),
                       [](const Ref<Body>& hinge) { return VantelUtils::CheckIfStationary(*hinge); });
}

Vec3 RigidbodySync::FakeVelocity() const { return _isSimulatedLocal ? _rig->Velocity() : _fakeVelocity; }

void RigidbodySync::ZeroVelocity() {
    auto stop = [](Body& body) {
        body.SetVelocity({});
        body.SetAngularVelocity({});
    };
    stop(*_rig);
    for (const Ref<Body>& hinge : _hinges) stop(*hinge);
}

void RigidbodySync::TeleportToPosRot(Vec3 position, Quat rotation) {
    // The parts keep their places in the whole.
    Quat turn = rotation * _rig->Rotation().Inverse();
    for (const Ref<Body>& hinge : _hinges)
        hinge->Teleport(position + turn * (hinge->Position() - _rig->Position()), turn * hinge->Rotation());
    _rig->Teleport(position, rotation);
    _boatPose.reset();
    _received.reset(); // what was told before doesn't count any more
}

void RigidbodySync::AddBoatPos(Vec3 movePos, Quat moveRot, Vec3 centerOfMass) {
    if (!_isSimulatedLocal) return;
    auto shift = [&](Body& body) {
        Vec3 arm = body.Position() - centerOfMass;
        body.Shift(movePos + moveRot * arm - arm, moveRot);
    };
    shift(*_rig);
    for (const Ref<Body>& hinge : _hinges) shift(*hinge);
}

void RigidbodySync::SetOverride(float percent, Vec3 position) {
    _overridePercent = Clamp01(percent);
    _overridePos = position;
    _hasArrived = false;
}

// ---- Telling others

static const Object* BoatOf(const BodyPose& pose) {
    const Ref<Object>& boat = Player::VisualBoat;
    return pose.onBoat ? boat.Get() : nullptr;
}

void RigidbodySync::AfterTick() {
    if (IsStopping()) return;
    if (IsServer() && !SyncedSimulator().IsActive()) StartSimulateLocal(); // its peer has left
    if (_hasClaimed && Network::Tick() - _simulationChangedTick > ClaimTicks) ReconcileSimulation();
    if (_isSimulatedLocal && object.IsActive() && !_isFloating && !_isFrozen) Report();
}

BodyPose RigidbodySync::CurrentPose() const {
    BodyPose pose{_rig->Position(), _rig->Rotation(), _onBoat && *Player::VisualBoat};
    if (const Object* boat = BoatOf(pose)) {
        pose.position = boat->ToLocal(pose.position);
        pose.rotation = boat->Rotation().Inverse() * pose.rotation;
    }
    if (!_hinges.empty()) ReadHinges(pose);
    return pose;
}

static float& AxisOf(Vec3& angles, HingeDirection axis) {
    return axis == HingeDirection::X ? angles.x : axis == HingeDirection::Y ? angles.y : angles.z;
}

void RigidbodySync::ReadHinges(BodyPose& pose) const {
    bool isWhole = _hingeDirection == HingeDirection::All;
    if (isWhole)
        pose.hingeRots.emplace();
    else
        pose.hingeAngles.emplace();
    for (const Ref<Body>& hinge : _hinges) {
        Quat rotation = hinge->object.LocalRotation();
        Vec3 angles = rotation.ToEuler();
        if (isWhole)
            pose.hingeRots->push_back(rotation);
        else
            pose.hingeAngles->push_back(AxisOf(angles, _hingeDirection));
    }
}

bool RigidbodySync::IsAsTold(const BodyPose& pose) const {
    return pose.onBoat == _told.onBoat && Distance(pose.position, _told.position) < StillDistance &&
           Angle(pose.rotation, _told.rotation) < StillDegrees && (_hinges.empty() || IsStationary());
}

void RigidbodySync::Report() {
    BodyPose pose = CurrentPose();
    bool isStill = IsAsTold(pose);
    if (isStill && !_isSendingUpdates) return GiveBack();
    _isSendingUpdates = !isStill;
    _told = pose;
    Connection own = Network::LocalConnection();
    // What it comes to rest with must arrive.
    if (IsServer())
        isStill ? ObserverSetServerPosRot(own, pose) : ObserverSetServerPosRot.Unreliable(own, pose);
    else if (auto& update = Server::Instance->UpdateItemPosRot; isStill)
        update(_item, own, pose);
    else
        update.Unreliable(_item, own, pose);
}

bool RigidbodySync::MayRest() const {
    return !RecentlyStartedSimulation() && !_item->Holder() && !_item->IsHooked();
}

void RigidbodySync::StartFloating() {
    if (!IsServer())
        GiveBack();
    else if (MayRest())
        _isFloating = true;
}

void RigidbodySync::GiveBack() {
    if (IsServer() || !MayRest()) return;
    _simulationChangedTick = Network::Tick(); // not again before the host has answered
    Server::Instance->SetSyncedSimulator(_item, Server::Instance->Owner());
}

void RigidbodySync::ServerSetPosRot(Connection from, const BodyPose& pose) {
    if (from != SyncedSimulator() || _isSimulatedLocal) return;
    ObserverSetServerPosRot.Unreliable(from, pose);
    ReceivePosRot(from, pose);
}

// ---- Following others

void RigidbodySync::ReceivePosRot(Connection from, BodyPose pose) {
    if (_isSimulatedLocal || from == Network::LocalConnection()) return;
    const Object* boat = BoatOf(pose);
    Vec3 target = boat ? boat->ToWorld(pose.position) : pose.position;
    bool jumps = !_received || Distance(target, object.Position()) > JumpDistance;
    if (jumps) TeleportToPosRot(target, (boat ? boat->Rotation() : Quat()) * pose.rotation);
    _received = std::move(pose);
    _hasArrived = false;
}

void RigidbodySync::OnFrame() {
    if (!_isSimulatedLocal && _received && !_hasArrived && !_isFloating && !_isFrozen) Follow();
}

void RigidbodySync::Follow() {
    const Object* boat = BoatOf(*_received);
    auto toFrame = [boat](Vec3 place) { return boat ? boat->ToLocal(place) : place; };
    Quat frame = boat ? boat->Rotation() : Quat();
    Pose from{toFrame(object.Position()), frame.Inverse() * object.Rotation()};
    if (boat && _boatPose) from = *_boatPose; // the boat has moved on since

    const GameInfo& info = **GameInfo::Instance;
    auto sinceTaken = static_cast<float>(Time::Now() - _timeOfServerResponse);
    float held = info.SnapToServerCurve(sinceTaken / info.SnapToServerTime);
    float share = Clamp01(Time::Delta() * static_cast<float>(Network::TickRate()) * (1 - held));
    Vec3 target = Lerp(_received->position, toFrame(_overridePos), _overridePercent);
    _hasArrived = !boat && Distance(from.position, target) < StillDistance &&
                  Angle(from.rotation, _received->rotation) < StillDegrees;
    if (_hasArrived) share = 1;
    Pose to{Lerp(from.position, target, share), Slerp(from.rotation, _received->rotation, share)};

    if (Time::Delta() > 0) {
        Vec3 moved = frame * (to.position - from.position);
        Vec3 turned = frame * VantelUtils::GetAngularVelocityToTarget(from.rotation, to.rotation);
        _fakeVelocity = Lerp(_fakeVelocity, moved / Time::Delta(), VelocitySmoothing);
        _fakeAngularVelocity = Lerp(_fakeAngularVelocity, turned / Time::Delta(), VelocitySmoothing);
    }
    if (_hasArrived) _fakeVelocity = _fakeAngularVelocity = {};
    _boatPose = boat ? std::optional(to) : std::nullopt;
    object.SetPose(boat ? boat->ToWorld(to.position) : to.position, frame * to.rotation);
    if (!_hinges.empty()) TurnHinges(share);
}

void RigidbodySync::TurnHinges(float share) {
    for (size_t i = 0; i < _hinges.size(); i++) {
        Object& part = _hinges[i]->object;
        Quat target = part.LocalRotation();
        if (_received->hingeRots && i < _received->hingeRots->size()) {
            target = (*_received->hingeRots)[i];
        } else if (_received->hingeAngles && i < _received->hingeAngles->size()) {
            Vec3 angles = target.ToEuler();
            AxisOf(angles, _hingeDirection) = (*_received->hingeAngles)[i];
            target = Quat::Euler(angles);
        }
        part.SetLocalRotation(Slerp(part.LocalRotation(), target, share));
    }
}
