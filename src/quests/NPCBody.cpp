#include "quests/NPCBody.h"
#include "audio/AudioManager.h"
#include "core/GameInfo.h"
#include "core/PlayerManager.h"
#include "effects/ParticleManager.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "engine/sound/AudioSource.h"
#include "items/Item.h"
#include "player/Player.h"
#include "player/PlayerHolding.h"
#include "quests/NPC.h"

FIELDS(NPCBody, _npc, _figure, _head, _mouthLower, _eyes, _clips, _mouthSource, _gapingMouthRot, _mouthSpeed,
       _chews, _singleChewTime, _secondsPerLetter, _speakSeconds, _mouthVol, _playerEyeContactMaxDist,
       _headRotSpeed, _eyeRotSpeed, _turnSpeed, _maxEyeRot, _maxHeadRot)

static constexpr Vec3 Mouth{0, 0.08f, 0.12f}, OverHead{0, 0.62f, 0}; // from the head's joint
static constexpr Vec2 SpeechDecibels{-42, -24};                      // from a closed mouth to an open one
static constexpr float BytesALetter = 3;                             // of Chinese
static constexpr float VoiceFade = 0.1f;                             // seconds

void NPCBody::OnCreate() { _origMouthRot = _mouthLower->LocalRotation(); }

Vec3 NPCBody::MouthPosForItems() const { return _head->ToWorld(Mouth); }
Vec3 NPCBody::MarkerTop() const { return _head->Position() + OverHead; }

// ---- What it does

void NPCBody::Speak(std::string_view text) {
    auto letters = static_cast<float>(text.size()) / BytesALetter;
    _speaking = std::clamp(letters * _secondsPerLetter, _speakSeconds.x, _speakSeconds.y);
    if (_mouthSource->IsPlaying()) return;
    _mouthSource->SetTime(GameInfo::Random->Float(0, _mouthSource->Clip()->Length()));
    _mouthSource->Play();
}

void NPCBody::Eat() {
    if (IsEating()) return;
    _eating = static_cast<float>(_chews) * _singleChewTime;
    AudioManager::PlayClipAt("Swallow", MouthPosForItems(), true, AudioDistance::Short, 1, 0.1f);
}

void NPCBody::HoldOut(bool to) {
    if (std::exchange(_isHoldingOut, to) != to) _clips->Play(to ? "Offer" : "Idle");
}

// ---- Each frame

void NPCBody::OnLateFrame() {
    Vec3 point;
    bool sees = FindWhatToLookAt(point);
    Turn(sees, point - _head->Position());
    MoveMouth();
}

// Of who stands before it, his eyes; but what he brings is more interesting, if it is wanted.
bool NPCBody::FindWhatToLookAt(Vec3& point) {
    const Player* player = PlayerManager::GetNearestAlivePlayer(_head->Position());
    _isOffered = false;
    if (!player || Distance(player->Eyes().position, _head->Position()) > _playerEyeContactMaxDist)
        return false;
    const Item* item = player->Holding()->HeldItem();
    _isOffered = _npc->CanAcceptItem(item);
    point = _isOffered ? item->object.Position() : player->Eyes().position;
    return true;
}

// Eyes first, then the head, and what is behind it makes it turn around.
void NPCBody::Turn(bool sees, Vec3 way) {
    float seconds = Time::Delta();
    Vec3 front = sees ? Vec3{way.x, 0, way.z} : object.Forward();
    if (!sees || Angle(_figure->Forward(), front) > _maxHeadRot)
        _figure->SetRotation(RotateTowards(_figure->Rotation(), Quat::Look(front), _turnSpeed * seconds));

    Quat gaze = Quat::Look(way), figure = _figure->Rotation();
    Quat head = RotateTowards(Quat::Identity, figure.Inverse() * gaze, _maxHeadRot);
    _attention = MoveTowards(_attention, sees ? 1 : 0, _headRotSpeed * seconds);
    if (sees) _headRot = Slerp(_headRot, head, Clamp01(_headRotSpeed * seconds));
    _head->SetRotation(Slerp(_head->Rotation(), figure * _headRot, _attention));

    Quat eyes = RotateTowards(Quat::Identity, _head->Rotation().Inverse() * gaze, _maxEyeRot);
    _eyeRot = Slerp(_eyeRot, sees ? eyes : Quat::Identity, Clamp01(_eyeRotSpeed * seconds));
    for (const Ref<Object>& eye : _eyes) eye->SetLocalRotation(_eyeRot);
}

void NPCBody::MoveMouth() {
    float seconds = Time::Delta(), before = _eating;
    _speaking = std::max(_speaking - seconds, 0.0f);
    _eating = std::max(_eating - seconds, 0.0f);
    auto bites = [this](float left) { return static_cast<int>(left / _singleChewTime); };
    if (bites(before) != bites(_eating)) ParticleManager::Play("Spit", MouthPosForItems(), _head->Forward());

    float volume = MoveTowards(_mouthSource->Volume(), _speaking > 0 ? _mouthVol : 0, seconds / VoiceFade);
    _mouthSource->SetVolume(volume);
    if (volume == 0) _mouthSource->Stop();

    _opening = Lerp(_opening, MouthOpening(), Clamp01(_mouthSpeed * seconds));
    _mouthLower->SetLocalRotation(_origMouthRot * Quat::Euler(_opening * _gapingMouthRot, 0, 0));
}

float NPCBody::MouthOpening() const {
    if (IsEating()) return (1 - std::cos(_eating / _singleChewTime * 2 * Pi)) / 2;
    if (_speaking > 0) return InverseLerp(SpeechDecibels.x, SpeechDecibels.y, _mouthSource->Loudness());
    return _isOffered ? 1 : 0;
}
