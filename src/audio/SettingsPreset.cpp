#include "audio/SettingsPreset.h"
#include "engine/sound/SoundClip.h"

FIELDS(SettingsPreset, _audioClipPath)

const AssetKind SettingsPreset::Kind{".settings.json", [](const AssetFile& file) -> std::unique_ptr<Asset> {
                                         auto preset = std::make_unique<SettingsPreset>();
                                         if (!ReadRecordAsset(TypeInfo, preset.get(), file)) return nullptr;
                                         preset->AddClipsFromPath();
                                         return preset;
                                     }};

void SettingsPreset::AddClipsFromPath() {
    _clipsInPath = Assets::LoadAll<SoundClip>(_audioClipPath);
    for (Music* music : Assets::LoadAll<Music>(_audioClipPath)) _clipsInPath.push_back(music);
}
