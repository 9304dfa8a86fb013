#include "world/WaterManager.h"
#include "GameFramework/Setter.h"
#include "audio/AudioManager.h"
#include "core/GameInfo.h"
#include "effects/ParticleManager.h"
#include "effects/VFXManager.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/math/Math.h"
#include "engine/net/Network.h"
#include "engine/scene/Template.h"
#include "engine/scene/Time.h"
#include "player/Player.h"
#include "player/PlayerUnderwater.h"

FIELDS(WaterManager, _itemMinForce, _itemAngularVelocity, _itemWaterMaxVelocity, _itemBouyancy,
       _itemWaterDrag, _itemAngularWaterDrag, _boatWaterForce, _waterMat, _mainWater, _tileSize, _underWater)

static constexpr int TilesAcross = 3;
static constexpr float HeavySplash = 10; // metres a second
// Metres above the surface in which the view still counts as under water.
static constexpr float EyeMargin = 0.1f;

void WaterManager::OnCreate() {
    _modelScale = _mainWater->LocalScale().x;
    _waterLevel = _mainWater->Position().y;
    Setter::SetSingleInstance(_instance, this);
    if (_waterMat) _waves = SeaWaves(*_waterMat);
    Network::OnTick().Add(this, [] { OnTickUpdate(); });
    _waterTiles = {_mainWater};
    while (_waterTiles.size() < TilesAcross * TilesAcross)
        _waterTiles.push_back(Instantiate(_mainWater, &object));
    LayTiles({});
}

void WaterManager::OnDestroy() { SetUnderWater(false); }

// ---- Waves

void WaterManager::OnTickUpdate() {
    static const ShaderProperty offset("_Wave_Offset");
    if (!_instance) return;
    double tickTime = static_cast<double>(Network::Tick()) / Network::TickRate();
    _instance->_waveOffset = tickTime - Time::ForPicture();
    if (_instance->_waterMat) _instance->_waterMat->Set(offset, static_cast<float>(_instance->_waveOffset));
}

float WaterManager::GetWaterHeight(Vec3 worldPos) {
    const WaterManager& water = **_instance;
    double time = Time::ForPicture() + water._waveOffset;
    return water._waterLevel + static_cast<float>(water._waves.HeightAt(worldPos, time)) * water._modelScale;
}

float WaterManager::WaterHeight() { return _instance->_mainWater->Position().y; }

WaterManager::WaterInfo WaterManager::GetWaterInfo(Vec3 worldPos) {
    float depth = GetWaterHeight(worldPos) - worldPos.y;
    return {depth >= 0, depth};
}

void WaterManager::PlaySplash(Vec3 worldPos, float speed) {
    AudioManager::PlayRandomClipAt(speed >= HeavySplash ? "ItemHitWaterHeavy_V" : "ItemHitWaterMedium_V",
                                   worldPos, true, AudioDistance::Short, {}, 0.5f);
    worldPos.y = GetWaterHeight(worldPos);
    VFXManager::Play("WaterSplash", worldPos);
    ParticleManager::Play("WaterSplash", worldPos);
}

// ---- Surface

void WaterManager::SetCustomWaterTarget(Object* target) {
    if (_instance) _instance->_customTarget = target;
}

void WaterManager::OnLateFrame() {
    static const ShaderProperty time("_Fake_Time");
    if (_waterMat) _waterMat->Set(time, static_cast<float>(Time::ForPicture()));
    // With a custom target, the picture doesn't show the player's view.
    bool isPlaying = Player::LocalPlayer && !_customTarget;
    const Camera* eye = isPlaying ? (*GameInfo::CurCamera).Get() : nullptr;
    Vec3 place = eye ? eye->object.Position() : Vec3();
    SetUnderWater(eye && place.y < GetWaterHeight(place) + EyeMargin);
    const Object* target = Target();
    LayTiles(target ? target->Position() : Vec3());
}

const Object* WaterManager::Target() const {
    if (_customTarget) return _customTarget;
    return Player::LocalPlayer ? Player::LocalPlayer->Transform() : nullptr;
}

// Moves the tiles so that they surround the place. Each tile keeps its place in a pattern that repeats over the whole
// sea, so only the tiles that are left behind have to move.
void WaterManager::LayTiles(Vec3 around) {
    auto size = static_cast<float>(_tileSize);
    auto place = [size](float target, int tile) {
        int middle = ToInt(std::floor(target / size + 0.5f));
        int shift = (tile - middle) % TilesAcross; // number of tiles between this one and the middle one
        if (shift < -1) shift += TilesAcross;
        if (shift > 1) shift -= TilesAcross;
        return static_cast<float>(middle + shift) * size;
    };
    for (int i = 0; i < TilesAcross * TilesAcross; i++) {
        Vec3 position{place(around.x, i % TilesAcross), _waterLevel, place(around.z, i / TilesAcross)};
        if (position != _waterTiles[i]->Position()) _waterTiles[i]->SetPosition(position);
    }
}

void WaterManager::SetUnderWater(bool isUnderWater) {
    if (isUnderWater == _isUnderWater) return;
    _isUnderWater = isUnderWater;
    if (isUnderWater) _aboveWater = Environment::Now;
    Environment::Now = isUnderWater ? _underWater : _aboveWater;
    for (const Ref<Object>& tile : _waterTiles)
        if (tile) tile->SetActive(!isUnderWater);
    OnEyesUnderWater(isUnderWater);
    if (Player::LocalPlayer) Player::LocalPlayer->Underwater()->SetSoundsPlaying(isUnderWater);
}
