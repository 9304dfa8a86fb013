#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class AttachmentInfo;
class ParticleSystem;

// A part of a gun that can be changed. It stands with its model below that of the gun, and shows when it is fitted.
class Attachment : public Component {
    COMPONENT(Attachment, Component)
public:
    AttachmentInfo* Info = nullptr; // none: the gun came with it
    int Cost = 0;
};

class Sight : public Attachment {
    COMPONENT(Sight, Attachment)
public:
    Vec3 AdsPos;                   // of the gun when the eye looks through
    float AdsSpeedDamping = 0.07f; // seconds
    float AdsFov = 55;             // degrees
    float AimSwayMulti = 0.25f;    // of what moves the gun in the hands

    // ---- A scope fills the screen when the eye is close
    bool UseSniperUI = false;
    float SniperUiAimPercent = 0.85f; // close
    Curve SniperUiPosCurve = Curve::EaseInOut(0, 0, 1, 1);
    float SniperUiScale = 0.6f;
    Ref<Object> SniperUiPos;
};

class BarrelAttachment : public Attachment {
    COMPONENT(BarrelAttachment, Attachment)
public:
    Ref<Object> FirePoint; // where shots come from, and go
    Ref<ParticleSystem> FireParticle;
    Ref<Object> Flame; // switched on for a moment
    void Flash() const;


    std::string OutsideFireSound, InsideFireSound;
    int FireSoundCount = 1; // numbered variants
    float FireSoundVolume = 1;
    bool UseMediumSoundDistance = false; // else it is heard from far
    std::string_view FireSound() const;

    // ---- Recoil: of the view (right and up), and of the gun in the hands, in metres and degrees
    Vec2 ScreenRecoilAmount;
    Vec3 ModelRecoilPos;
    Vec2 ModelRecoilRot;
    float WeaponRecoilMulti = 0; // share of the view's that the gun goes ahead
    float RecoilSpringPos = 300, RecoilDamperPos = 22, RecoilSpringRot = 250, RecoilDamperRot = 18;
    // The same while aiming.
    float AdsRecoilPosMulti = 1, AdsRecoilRotMulti = 1, AdsRecoilSpringMulti = 1;
};
