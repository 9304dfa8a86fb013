#include "boat/BoatHelm.h"
#include "boat/Boat.h"
#include "boat/RadarUI.h"
#include "core/SaveManager.h"
#include "core/Server.h"
#include "engine/input/InputActions.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "player/Player.h"

FIELDS(BoatHelm, _wheel, _lever, _radar, _maxSteerAngle, _maxThrottleAngle, _steerSmoothing)

static constexpr float StickToZoom = 0.9f;

void BoatHelm::OnCreate() {
    _boat = object.GetInParents<Boat>();
    _wheelRest = _wheel->LocalRotation();
    _leverRest = _lever->LocalRotation();
}

// ---- What is seen

Vec2 BoatHelm::Follow(Vec2 input) {
    _curSmoothedInput =
        SmoothDamp(_curSmoothedInput, input, _smoothingVelocity, _steerSmoothing, Time::Delta());
    _wheel->SetLocalRotation(_wheelRest *
                             Quat::AngleAxis(-_curSmoothedInput.x * _maxSteerAngle, Vec3::Forward));
    _lever->SetLocalRotation(_leverRest *
                             Quat::AngleAxis(_curSmoothedInput.y * _maxThrottleAngle, Vec3::Right));
    return _curSmoothedInput;
}

// ---- What the driver does

// The touch controls are a virtual gamepad, so that isn't counted here.
static bool IsRealGamepad(const InputContext& input) { return input.IsGamepad() && !input.device->isVirtual; }

void BoatHelm::ToggleInput(bool on) {
    InputActions::RemoveAll(this);
    _localDriveInput = {};
    _forwardHeld = _reverseHeld = false;
    _radar->ToggleIsOn(on, false);
    if (!on) return;
    auto onPress = [this](std::string_view action, auto handle) {
        InputActions::Get(action).OnPerformed.Add(this, handle);
    };
    auto onChange = [&](std::string_view action, auto handle) {
        onPress(action, handle);
        InputActions::Get(action).OnCanceled.Add(this, handle);
    };
    onChange("PlayerMove", &BoatHelm::OnMove);
    onChange("PlayerLeftClick", [this](const InputContext& input) { OnTrigger(input, true); });
    onChange("PlayerRightClick", [this](const InputContext& input) { OnTrigger(input, false); });
    onChange("ZoomRadar", [this](const InputContext& input) { Zoom(input.value); });
    onPress("PlayerDrop", [this](const InputContext&) { LetGo(); });
    for (const char* action : {"PlayerPickUp", "LeaveWheel"})
        onPress(action, [this](const InputContext&) {
            if (!_boat->WheelRest().Ignores()) LetGo();
        });
    onPress("PlayerChangeSkin", &BoatHelm::ChangeSkin);
    // Who holds a key while taking the wheel drives off. A gamepad's stick only steers.
    InputContext held = InputActions::Get("PlayerMove").Present();
    if (IsRealGamepad(held)) held.direction.y = 0;
    OnMove(held);
}

Vec2 BoatHelm::LocalDriveInput() const {
    Player* player = *Player::LocalPlayer;
    return player && !player->BlockInputs() ? _localDriveInput : Vec2();
}

void BoatHelm::OnMove(const InputContext& input) {
    _localDriveInput.x = input.direction.x;
    if (!IsRealGamepad(input)) {
        _localDriveInput.y = input.direction.y;
        return;
    }
    // Zooming begins with a full push and goes on until the stick is let go.
    if (std::abs(input.direction.y) >= StickToZoom || input.direction == Vec2()) Zoom(input.direction.y);
}

void BoatHelm::Zoom(float way) {
    _radar->ToggleIsZoomingIn(way > 0);
    _radar->ToggleIsZoomingOut(way < 0);
}

void BoatHelm::OnTrigger(const InputContext& input, bool isPrimary) {
    if (!IsRealGamepad(input)) return; // the stick on the screen drives alone
    (isPrimary ? _forwardHeld : _reverseHeld) = input.isPressed;
    _localDriveInput.y = _forwardHeld ? 1 : _reverseHeld ? -1 : 0;
}

void BoatHelm::LetGo() {
    if (Server::Instance && !Player::LocalPlayer->BlockInputs()) Server::Instance->SetDriver(nullptr);
}

void BoatHelm::ChangeSkin(const InputContext& input) {
    if (!Server::Instance || Player::LocalPlayer->BlockInputs()) return;
    Server::Instance->SetBoatSkin(
        SaveManager::GetSkin(SaveManager::BoatAsItem, _boat->CurSkin(), input.value > 0));
}
