#include "player/PlayerMouth.h"
#include "GameFramework/Chance.h"
#include "audio/AudioManager.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "player/DeadPlayer.h"
#include "player/Player.h"
#include "player/PlayerDying.h"
#include "player/PlayerEating.h"

FIELDS(PlayerMouth, _player, _mouthLower, _lips, _mouthMoveMaxDegrees, _mouthMoveSpeed, _bitesAMeal, _minVol,
       _minDelayToChangeMouth, _rmsDiffToChangeMouth)

static constexpr float Silence = -80; // decibels
// How far the mouth opens: to bite, and when a player has fallen, who would smile otherwise.
static constexpr float BiteOpening = 0.6f, LimpOpening = 0.6f;

void PlayerMouth::OnCreate() { _origMouthRot = _mouthLower->LocalRotation(); }

void PlayerMouth::OnFrame() {
    float opening = _player->Eating()->EatPercent() > 0 ? Chewing() : Speaking();
    const Ref<DeadPlayer>& body = _player->Dying()->DeadPlayer();
    if (body) opening = std::max(opening, LimpOpening);
    _curOpening = Lerp(_curOpening, opening, _mouthMoveSpeed * Time::Delta());
    Jaw().SetLocalRotation(_origMouthRot * Quat::Euler(_curOpening * _mouthMoveMaxDegrees, 0, 0));
    _curSize = Lerp(_curSize, {_width, 1, 1}, _mouthMoveSpeed * Time::Delta());
    for (const Ref<Object>& lip : body ? body->Lips() : _lips) lip->SetLocalScale(_curSize);
}

Object& PlayerMouth::Jaw() const {
    const Ref<DeadPlayer>& body = _player->Dying()->DeadPlayer();
    return body ? *body->MouthLower() : *_mouthLower;
}

float PlayerMouth::Chewing() {
    _width = 1;
    return (1 - std::cos(_player->Eating()->EatPercent() * _bitesAMeal * 2 * Pi)) / 2 * BiteOpening;
}

void PlayerMouth::SetSamples(std::span<const float> samples) {
    float rms = AudioManager::GetRms(samples);
    _changeMouth |= std::abs(rms - std::exchange(_prevRms, rms)) > _rmsDiffToChangeMouth;
    _curVol = InverseLerp(Silence, 0, AudioManager::GetDecibel(samples));
}

float PlayerMouth::Speaking() {
    if (_changeMouth && Time::Now() >= _timeOfChangeMouth + _minDelayToChangeMouth) {
        _timeOfChangeMouth = Time::Now();
        _width = Chance->Float(0.2f, 1);
        _changeMouth = false;
    }
    float loudness = InverseLerp(_minVol, 1, _curVol);
    if (loudness <= 0) _width = 1;
    return loudness * _width;
}
