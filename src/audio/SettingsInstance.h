#pragma once
#include "engine/core/World.h"
#include "engine/data/Asset.h"
#include "engine/scene/Component.h"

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

// Keeps the settings while scenes come and go.
class SettingsInstance : public Component {
    COMPONENT(SettingsInstance, Component)
public:
    static SettingsPreset* Settings() { return _instance ? _instance->_settings : nullptr; }

protected:
    void OnCreate() override;

private:
    static inline Static<Ref<SettingsInstance>> _instance;
    SettingsPreset* _settings = nullptr;
};
