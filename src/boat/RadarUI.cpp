#include "boat/RadarUI.h"
#include "GameFramework/UI/Appear.h"
#include "audio/AudioManager.h"
#include "boat/Boat.h"
#include "boat/BoatManager.h"
#include "core/OnlineIslandManager.h"
#include "core/PlayerManager.h"
#include "effects/ShaderManager.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "engine/ui/Canvas.h"
#include "player/Player.h"
#include "world/IslandManager.h"

FIELDS(RadarUI, _defaultZoom, _zoomSpeed, _zoomAcc, _maxZoomAccMultiplier, _zoomMinMax, _mapScale,
       _radarRotSpeed, _maxPosDist, _angleForPing, _useBoatRotation, _mapRotation, _otherPlayerDots,
       _islandDots, _lastDeathDot, _canvasGroup)

static constexpr float SecondsBetweenTicks = 0.2f;
static constexpr float FarOff = 99; // map units

static Vec2 OnMap(Vec3 position) { return {position.x, position.z}; }

void RadarUI::OnCreate() {
    for (MapDot& dot : _otherPlayerDots) dot.Hide();
    for (MapDot& dot : _islandDots) dot.Hide();
    _lastDeathDot.Hide();
    _curZoom = std::clamp(_defaultZoom, _zoomMinMax.x, _zoomMinMax.y);
    _zoomMultiplier = 1 / _curZoom;
}

// ---- Switching and zooming

void RadarUI::ToggleIsOn(bool to, bool isInInventory) {
    _isOn = to;
    if (to) ShaderManager::UpdateMapZoom(_curZoom); // another radar may have changed the zoom
    if (!to) _isZoomingIn = _isZoomingOut = false;
    if (isInInventory) return;
    Appear::Fade(_canvasGroup, to);
}

static bool MayZoom() { return Player::LocalPlayer && !Player::LocalPlayer->BlockInputs(); }
void RadarUI::ToggleIsZoomingIn(bool to) { _isZoomingIn = to && MayZoom(); }
void RadarUI::ToggleIsZoomingOut(bool to) { _isZoomingOut = to && MayZoom(); }

// ---- Each frame

void RadarUI::OnFrame() {
    const Ref<Player>& player = *Player::LocalPlayer;
    const Ref<Boat>& boat = *BoatManager::Boat;
    if (!_isOn || !player || (_useBoatRotation && !boat)) return;
    Zoom();
    if (_useBoatRotation)
        MoveAndTurn(boat->VisualBoat()->Position(), boat->VisualBoat()->Euler().y);
    else
        MoveAndTurn(player->Position(), player->CamObject()->Euler().y);
    ShowDots();
}

void RadarUI::Zoom() {
    bool isZooming = _isZoomingIn || _isZoomingOut;
    if (!isZooming)
        _curZoomSpeed = 1;
    else if (_curZoomSpeed < _maxZoomAccMultiplier)
        _curZoomSpeed += _curZoomSpeed * _zoomAcc * Time::Delta();
    float way = static_cast<float>(_isZoomingOut) - static_cast<float>(_isZoomingIn);
    float zoom =
        std::clamp(_curZoom + way * _zoomSpeed * _curZoomSpeed * Time::Delta(), _zoomMinMax.x, _zoomMinMax.y);
    if (zoom == _curZoom) return;
    _curZoom = zoom;
    _zoomMultiplier = 1 / zoom;
    ShaderManager::UpdateMapZoom(zoom);
    _curZoomTickTime += _curZoomSpeed * Time::Delta();
    if (_curZoomTickTime < SecondsBetweenTicks) return;
    _curZoomTickTime = 0;
    AudioManager::PlayGlobalClip(_isZoomingIn ? "MapZoomIn" : "MapZoomOut");
}

void RadarUI::MoveAndTurn(Vec3 position, float yaw) {
    _localPlayerPos = OnMap(position);
    ShaderManager::UpdatePlayerOffset(_localPlayerPos * _mapScale);
    ShaderManager::UpdatePlayerRotation(yaw);
    _mapRotation->SetLocalRotation(Quat::Euler(0, 0, yaw));
    _curRadarRot = Repeat(_curRadarRot + _radarRotSpeed * Time::Delta(), 1);
    ShaderManager::UpdateRadarRotation(_curRadarRot);
    _radarSweepDir = {std::sin(2 * Pi * _curRadarRot), std::cos(2 * Pi * _curRadarRot)};
}

// Islands are on the map from when somebody has told the players where they are; the first one always is.
void RadarUI::HideUnknownIslands(size_t known) const {
    std::array<Vec2, 4> places;
    for (size_t i = 0; i < places.size(); i++) {
        Vec3 island = IslandManager::GetIslandInfo(static_cast<int>(i) + 1).IslandPosition();
        places[i] = i + 1 < known ? Vec2{FarOff, FarOff} : OnMap(island) * _mapScale;
    }
    ShaderManager::UpdateUnknownIslands(places);
}

void RadarUI::ShowDots() {
    const PlayerManager::List& others = *PlayerManager::OtherPlayers;
    for (size_t i = 0; i < std::min(others.size(), _otherPlayerDots.size()); i++)
        if (others[i]) Show(_otherPlayerDots[i], others[i]->Position());
    size_t islands = OnlineIslandManager::Instance ? OnlineIslandManager::MaxIslandUnlocked() : 0;
    HideUnknownIslands(islands);
    for (size_t i = 0; i < std::min(islands, _islandDots.size()); i++)
        Show(_islandDots[i], IslandManager::GetIslandInfo(static_cast<int>(i)).IslandPosition());
    if (*_lastDeathPos != Vec3()) Show(_lastDeathDot, _lastDeathPos);
}

void RadarUI::Show(MapDot& dot, Vec3 position) {
    dot.Move(OnMap(position), _localPlayerPos, _mapScale, _zoomMultiplier, _maxPosDist);
    Vec2 place = dot.RealtimeLocalPos;
    float angle = Angle(Vec3{place.x, place.y, 0}, Vec3{_radarSweepDir.x, _radarSweepDir.y, 0});
    // The beam's turn in this frame. Without it, a low frame rate would skip dots.
    float swept = 360 * _radarRotSpeed * Time::Delta();
    if (dot.RecentlyPinged() || angle > std::max(_angleForPing, swept)) return;
    dot.TriggerPing();
    AudioManager::PlayClipAt("RadarPing", object.Position(), false, AudioDistance::Short);
}
