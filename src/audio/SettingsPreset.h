#pragma once
#include "engine/data/Asset.h"

class SoundClip;

// Which sounds the game can play by name.
class SettingsPreset : public Asset {
public:
    RECORD(SettingsPreset)
    static const AssetKind Kind;

    const std::vector<SoundClip*>& ClipsInPath() const { return _clipsInPath; }

private:
    void AddClipsFromPath();

    std::string _audioClipPath; // below the data folder
    std::vector<SoundClip*> _clipsInPath;
};
