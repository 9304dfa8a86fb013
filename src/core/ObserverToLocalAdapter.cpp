#include "core/ObserverToLocalAdapter.h"
#include "audio/AudioManager.h"
#include "effects/VFXManager.h"
#include "items/AudioImpactManager.h"
#include "items/Item.h"
#include "player/Player.h"
#include "player/PlayerScreenShake.h"
#include "world/MainLava.h"

FIELDS(ObserverToLocalAdapter)

static constexpr float EruptionShake = 2500; // for comparison: an explosion has 1000
static constexpr float NearVolcano = 50, FarFromVolcano = 150;

ObserverToLocalAdapter::ObserverToLocalAdapter()
    : PlayImpactSound(this, 0, &AudioImpactManager::PlayReceivedImpactSound) {}

static PlayerScreenShake* LocalShake() {
    return Player::LocalPlayer ? Player::LocalPlayer->ScreenShake().Get() : nullptr;
}

Routine ObserverToLocalAdapter::ShowEruption(int delay) {
    if (MainLava::Instance) MainLava::Instance->IsErupting = true;
    if (LocalShake()) LocalShake()->ConstantShake(true);
    AudioManager::PlayGlobalClip("EarthRumble");
    co_await Seconds{static_cast<float>(delay)};
    AudioManager::PlayGlobalClip("LavaEruption_01");
    if (LocalShake()) LocalShake()->ConstantShake(false);
    if (!MainLava::Instance) co_return; // the players have left the island
    MainLava::Instance->IsErupting = false;
    Vec3 lava = MainLava::Instance->object.Position();
    VFXManager::Play("VolcanoEruption", lava);
    if (LocalShake()) LocalShake()->ShakeAt(lava, 1, EruptionShake, NearVolcano, FarFromVolcano);
}
