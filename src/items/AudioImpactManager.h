#pragma once
#include "engine/core/Ref.h"
#include "engine/data/Asset.h"
#include "engine/net/Connection.h"

class Item;
struct Contact;

// How a kind of thing sounds when it hits something, in a file like data/Sounds/Impacts/Wood.impact.json.
class ImpactSoundType : public Asset {
    RECORD_ASSET(ImpactSoundType, ".impact.json")
public:
    struct Sound {
        RECORD(Sound)
        std::string Clip;
        float MinVel = 0; // m/s from which on it is this one
    };
    // None when the impact is too soft.
    const Sound* Choose(float speed) const;
    const Sound& Softest() const { return _sounds.front(); }
    const Sound& Hardest() const { return _sounds.back(); }
    float Volume(float speed) const;

    float VelForMaxVol() const { return _velForMaxVol; }
    float MinDelay() const { return _minDelay; }

private:
    std::vector<Sound> _sounds; // from the softest to the hardest
    float _velForMaxVol = 8;
    float _minVol = 0, _maxVol = 1;
    float _minDelay = 0.15f; // seconds between two of the same thing
};

// Who simulates a thing hears it hit something at once, and tells the others how hard that was.
class AudioImpactManager {
public:
    static void PlayLocalImpactSound(Item& item, const Contact& contact);
    // Of 255, which is the speed of the greatest volume.
    static void PlayReceivedImpactSound(Connection, Ref<Item> item, uint8_t vel);
    // A player has struck it.
    static void PlayExtraImpactSound(const Item& item);

    // On the host, from a client.
    static void RelayImpactSound(Ref<Item> item, uint8_t vel);
};
