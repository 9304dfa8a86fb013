#include "items/AudioImpactManager.h"
#include "audio/AudioManager.h"
#include "core/ObserverToLocalAdapter.h"
#include "core/RigidbodySync.h"
#include "core/Server.h"
#include "creatures/Bird.h"
#include "engine/math/Math.h"
#include "engine/net/Network.h"
#include "engine/physics/Body.h"
#include "engine/physics/Contact.h"
#include "engine/scene/Time.h"
#include "items/Item.h"
#include "items/ItemManager.h"

FIELDS(ImpactSoundType::Sound, Clip, MinVel)
FIELDS(ImpactSoundType, _sounds, _velForMaxVol, _minVol, _maxVol, _minDelay)

static constexpr float SameClipDelay = 0.05f;
static constexpr float StruckLoudness = 0.25f; // of a blow by a player: 0 is the least volume, 1 the greatest

const ImpactSoundType::Sound* ImpactSoundType::Choose(float speed) const {
    auto found = std::find_if(_sounds.rbegin(), _sounds.rend(),
                              [speed](const Sound& sound) { return speed >= sound.MinVel; });
    return found == _sounds.rend() ? nullptr : &*found;
}

float ImpactSoundType::Volume(float speed) const {
    return Lerp(_minVol, _maxVol, InverseLerp(Softest().MinVel, _velForMaxVol, speed));
}

static bool IsTooSoon(const Item& item) {
    return Time::Now() < item.TimeOfLastImpact + item.ImpactSoundType()->MinDelay();
}

void AudioImpactManager::PlayLocalImpactSound(Item& item, const Contact& contact) {
    const ImpactSoundType* sounds = item.ImpactSoundType();
    if (!sounds || item.IsStopping() || contact.otherObject.Get<Bird>() || IsTooSoon(item)) return;
    float speed = -Dot(contact.velocity, contact.normal);
    const ImpactSoundType::Sound* sound = sounds->Choose(speed);
    if (!sound) return; // too soft to hear, so the next impact isn't delayed either
    item.TimeOfLastImpact = Time::Now();
    AudioManager::PlayClipAt(sound->Clip, contact.point, true, AudioDistance::Short, sounds->Volume(speed),
                             SameClipDelay);
    auto vel = static_cast<uint8_t>(Clamp01(speed / sounds->VelForMaxVol()) * 255);
    if (Network::IsServer())
        ObserverToLocalAdapter::Instance->PlayImpactSound.Unreliable(&item, vel);
    else
        Server::Instance->PlayImpactSound.Unreliable(&item, vel);
}

void AudioImpactManager::RelayImpactSound(Ref<Item> item, uint8_t vel) {
    if (item->ImpactSoundType() && !IsTooSoon(*item))
        ObserverToLocalAdapter::Instance->PlayImpactSound.Unreliable(item, vel);
}

void AudioImpactManager::PlayReceivedImpactSound(Connection, Ref<Item> item, uint8_t vel) {
    const ImpactSoundType* sounds = item ? item->ImpactSoundType() : nullptr;
    if (!sounds || item->RigidbodySync()->IsSimulatedLocal() || IsTooSoon(*item)) return;
    item->TimeOfLastImpact = Time::Now();
    float speed = static_cast<float>(vel) / 255 * sounds->VelForMaxVol();
    const ImpactSoundType::Sound* sound = sounds->Choose(speed);
    if (!sound) return;
    AudioDistance distance = sound == &sounds->Hardest() ? AudioDistance::Medium : AudioDistance::Short;
    AudioManager::PlayClipAt(sound->Clip, item->Rig()->WorldCenterOfMass(), true, distance,
                             sounds->Volume(speed), SameClipDelay);
}

void AudioImpactManager::PlayExtraImpactSound(const Item& item) {
    const ImpactSoundType* sounds = item.ImpactSoundType();
    if (!sounds) return;
    float speed = Lerp(sounds->Softest().MinVel, sounds->VelForMaxVol(), StruckLoudness);
    AudioManager::PlayClipAt(sounds->Softest().Clip, item.Rig()->WorldCenterOfMass(), true,
                             AudioDistance::Short, sounds->Volume(speed), SameClipDelay);
}
