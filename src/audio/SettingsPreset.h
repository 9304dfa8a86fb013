#pragma once
#include "engine/data/Asset.h"

class SoundClip;

// The sounds that the game can play by name.
class SettingsPreset : public Asset {
public:
    RECORD(SettingsPreset)
    static const AssetKind Kind;

    const std::vector<SoundClip*>& ClipsInPath() const { return _clipsInPath; }

private:
    void AddClipsFromPath();

    std::string _audioClipPath; // folder below data
    std::vector<SoundClip*> _clipsInPath;
};
