#include "player/PlayerDeathCam.h"
#include "core/GameInfo.h"
#include "core/GameRules.h"
#include "engine/graphics/Camera.h"
#include "engine/input/InputActions.h"
#include "engine/math/Math.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Time.h"
#include "player/DeadPlayer.h"
#include "player/InputBlock.h"
#include "player/Player.h"
#include "player/PlayerCamera.h"
#include "player/PlayerDying.h"

FIELDS(PlayerDeathCam, _player, _deathCam, _rotSpeed, _distance, _minZoom, _maxZoom, _zoomAmountPerScroll,
       _controllerZoomSpeed, _zoomSpeed, _colOffset)

void PlayerDeathCam::EnableDeathCam() {
    const Object& eyes = *_player->CamObject();
    _targetRot = {DeltaAngle(0, eyes.Euler().x), eyes.Euler().y};
    _curRot = eyes.Rotation();
    _curDist = Distance(eyes.Position(), _player->Position());
    _targetDist = std::clamp(_distance, _minZoom, _maxZoom);
    _deathCam->object.SetPose(eyes.Position(), _curRot);
    _deathCam->object.SetActive(true);
    _player->Camera()->Cam()->SetEnabled(false);
    _player->SetCurCam(_deathCam);
}

void PlayerDeathCam::DisableDeathCam() {
    _deathCam->object.SetActive(false);
    _player->Camera()->Cam()->SetEnabled(true);
    _player->SetCurCam(_player->Camera()->Cam());
}

// ---- Input

void PlayerDeathCam::OnClientStart() {
    if (!IsOwner()) return;
    InputActions::Get("InventoryScroll").OnPerformed.Add(this, &PlayerDeathCam::OnScroll);
    InputActions::Get("PlayerMove").OnPerformed.Add(this, &PlayerDeathCam::OnMove);
    InputActions::Get("PlayerMove").OnCanceled.Add(this, &PlayerDeathCam::OnMove);
}

void PlayerDeathCam::OnClientStop() { InputActions::RemoveAll(this); }

void PlayerDeathCam::OnScroll(const InputContext& input) { Zoom(input.value * _zoomAmountPerScroll); }

void PlayerDeathCam::OnMove(const InputContext& input) {
    _controllerZoomInput = input.IsGamepad() ? input.direction.y : 0;
}

void PlayerDeathCam::Zoom(float by) {
    if (_player->Dying()->IsDead() && !InputBlock::AnyHolds())
        _targetDist = std::clamp(_targetDist - by, _minZoom, _maxZoom);
}

// ---- The camera's place

void PlayerDeathCam::OnLateFrame() {
    if (!GameRules::Current->DeathCamOrbits) return;
    const Ref<DeadPlayer>& body = _player->Dying()->DeadPlayer();
    if (!IsOwner() || !_player->Dying()->IsDead() || !body) return;
    Zoom(_controllerZoomInput * _controllerZoomSpeed * Time::Delta());
    Orbit(body->object);
}

void PlayerDeathCam::Orbit(const Object& body) {
    _curDist = Lerp(_curDist, _targetDist, Clamp01(_zoomSpeed * Time::Delta()));
    _targetRot.x = std::clamp(_targetRot.x, -90.0f, 90.0f);
    _curRot = Slerp(_curRot, Quat::Euler(_targetRot.x, _targetRot.y, 0), Clamp01(_rotSpeed * Time::Delta()));
    Vec3 angles = _curRot.ToEuler();
    Quat rotation = Quat::Euler(angles.x, angles.y, 0);
    Vec3 back = rotation * -Vec3::Forward;
    Hit wall =
        Physics::Raycast(body.Position(), back, _curDist, GameInfo::Instance->LevelLayer, Triggers::Ignore);
    float distance = wall ? wall.distance - _colOffset : _curDist;
    _deathCam->object.SetPose(body.Position() + back * distance, rotation);
}
