#pragma once
#include "engine/core/Ref.h"
#include "engine/data/Asset.h"
#include "engine/net/Connection.h"

class Item;
struct Contact;

// How items of one kind sound when they hit something, in a file like data/Sounds/Impacts/Wood.impact.json.
class ImpactSoundType : public Asset {
    RECORD_ASSET(ImpactSoundType, ".impact.json")
public:
    struct Sound {
        RECORD(Sound)
        std::string Clip;
        float MinVel = 0; // m/s; slower impacts use a softer sound
    };
    // Returns none when the impact is too soft.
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
    float _minDelay = 0.15f; // seconds between two impacts of the same item
};

// The peer that simulates an item plays its impact sounds at once, and tells the others how hard the impact was.
class AudioImpactManager {
public:
    static void PlayLocalImpactSound(Item& item, const Contact& contact);
    // `vel` goes from 0 to 255, which stands for the speed of the greatest volume.
    static void PlayReceivedImpactSound(Connection, Ref<Item> item, uint8_t vel);
    // Plays the sound of a player's blow on the item.
    static void PlayExtraImpactSound(const Item& item);

    // Runs on the host when a client reports an impact.
    static void RelayImpactSound(Ref<Item> item, uint8_t vel);
};
