#include "combat/Attachment.h"
#include "GameFramework/Chance.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/Tween.h"
#include "items/AttachmentInfo.h"
#include "player/Player.h"

FIELDS(Attachment, Info, Cost)
FIELDS(Sight, AdsPos, AdsSpeedDamping, AdsFov, AimSwayMulti, UseSniperUI, SniperUiAimPercent,
       SniperUiPosCurve, SniperUiScale, SniperUiPos)
FIELDS(BarrelAttachment, FirePoint, FireParticle, Flame, OutsideFireSound, InsideFireSound, FireSoundVolume,
       UseMediumSoundDistance, ScreenRecoilAmount, ModelRecoilPos, ModelRecoilRot, WeaponRecoilMulti,
       RecoilSpringPos, RecoilDamperPos, RecoilSpringRot, RecoilDamperRot, AdsRecoilPosMulti,
       AdsRecoilRotMulti, AdsRecoilSpringMulti)

static constexpr float FlameSeconds = 0.045f;

void BarrelAttachment::Flash() const {
    if (FireParticle) FireParticle->Play();
    if (!Flame) return;
    Flame->SetLocalRotation(Quat::AngleAxis(Chance->Float(0, 360), Vec3::Forward));
    Flame->SetActive(true);
    Tween::Cancel(Flame);
    Tween::Delay(Flame, FlameSeconds, [flame = Flame] { flame->SetActive(false); });
}

std::string_view BarrelAttachment::FireSound() const {
    return Player::IsInside ? InsideFireSound : OutsideFireSound;
}
