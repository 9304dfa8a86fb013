#pragma once
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"
#include <array>

class AudioSource;
class ClipPlayer;
class MeshRenderer;
class NPC;

// Brings an islander to life: it turns to whoever comes near and looks at what he brings, opens its mouth for what it
// likes, chews, babbles, and holds out what it gives.
class NPCBody : public Component {
    COMPONENT(NPCBody, Component)
public:
    Vec3 MouthPosForItems() const;
    Vec3 MarkerTop() const; // over its head

    void Speak(std::string_view text); // as long as it takes to say that
    void Eat();
    void Celebrate() const;
    bool IsEating() const { return _eating > 0; }
    void HoldOut(bool to) { _isHoldingOut = to; }

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    void Pose();
    void LookAt(Vec3 face, Vec3 point); // whom it talks to, and what he shows
    void LookAbout();
    void TurnTo(Quat rotation);
    void TurnEyes(Quat rotation); // in the head's space
    float Lids();                 // 1 open, near 0 closed
    void MoveMouth();
    float MouthOpening() const; // 0 to 1

    // ---- Template; metres, degrees, seconds
    Ref<NPC> _npc;
    Ref<Object> _figure;       // its bones are those of its mesh
    Ref<MeshRenderer> _reward; // lies on its hand
    Ref<AudioSource> _mouthSource;
    float _gapingMouthRot = 24, _mouthSpeed = 20;
    int _chews = 5;
    float _singleChewTime = 0.15f;
    float _secondsPerLetter = 0.07f;
    Vec2 _speakSeconds{0.6f, 3};
    float _mouthVol = 1;
    float _playerEyeContactMaxDist = 6;
    float _callDist = 16; // it waves to who is farther away than that and nearer than this
    float _eyeRotSpeed = 15, _headRotSpeed = 6; // of the way, a second
    float _turnSpeed = 140;
    float _maxEyeRot = 28;
    Vec2 _maxHeadRot{16, 55}; // up or down, and to the side; beyond that it turns around

    // ---- State
    Ref<ClipPlayer> _clips;
    Ref<Object> _head, _mouthLower, _hand;
    std::array<Ref<Object>, 2> _eyes;
    Quat _origMouthRot;
    Quat _headRot, _eyeRot; // in the figure's space and in the head's
    float _attention = 0;   // 0: it looks about as it likes
    bool _isOffered = false, _isTurning = false;
    float _opening = 0;               // of the mouth
    float _untilBlink = 0;            // seconds
    float _eating = 0, _speaking = 0; // seconds left
    bool _isHoldingOut = false, _isCalling = false;
};
