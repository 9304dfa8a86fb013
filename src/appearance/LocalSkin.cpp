#include "appearance/LocalSkin.h"
#include "appearance/SkinManager.h"
#include "core/SaveSource.h"

FIELDS(LocalSkin)

void LocalSkin::OnCreate() {
    SaveSource::OnProfileLoaded->Add(this, &LocalSkin::ReadProfile);
    SaveSource::OnWriteProfile->Add(this, &LocalSkin::WriteProfile);
}

void LocalSkin::SetLocalColor(ColoringPart part, int slot, Vec3 to) {
    (*Look)[part].colors[static_cast<size_t>(slot)] = to;
    PreviewColor(part, slot, {});
}

void LocalSkin::PreviewColor(ColoringPart part, int slot, Vec3 color) {
    Appearance look = Look;
    if (color != Vec3()) look[part].colors[static_cast<size_t>(slot)] = color;
    OnShown(look);
}

void LocalSkin::ChangeMesh(ColoringPart part, int toChange) {
    uint8_t index = SkinManager::GetMeshIndex(part, (*Look)[part].index, toChange);
    (*Look)[part] = {index, {}};
    SkinManager::OnNewOutfitSelected(part, index);
    PreviewColor(part, 0, {});
}

void LocalSkin::SetIsBean(bool toBean) {
    (*Look)[ColoringPart::Skin].index = toBean;
    PreviewColor(ColoringPart::Skin, 0, {});
}

// ---- The profile

// Calls `exchange` for each color, with the profile's field for it.
template<class Profile, class Exchange> static void ForEachColor(Profile& profile, Exchange exchange) {
    using enum ColoringPart;
    exchange(Skin, 0, profile.LocalSkinColor);
    exchange(Hat, 0, profile.LocalHatColor);
    exchange(Hat, 1, profile.LocalHatColor2);
    exchange(Hat, 2, profile.LocalHatColor3);
    exchange(Outfit, 0, profile.LocalOutfitColor);
    exchange(Outfit, 1, profile.LocalOutfitColor2);
    exchange(Outfit, 2, profile.LocalOutfitColor3);
    exchange(Accessory, 0, profile.LocalAccessoryColor);
    exchange(Accessory, 1, profile.LocalAccessoryColor2);
    exchange(Accessory, 2, profile.LocalAccessoryColor3);
}

void LocalSkin::ReadProfile(const LocalSaveObject& profile) {
    Appearance& look = Look;
    look[ColoringPart::Skin].index = profile.IsBean;
    look[ColoringPart::Hat].index =
        SkinManager::Find(ColoringPart::Hat, profile.LocalHatName, profile.LocalHatIndex);
    look[ColoringPart::Outfit].index =
        SkinManager::Find(ColoringPart::Outfit, profile.LocalOutfitName, profile.LocalOutfitIndex);
    look[ColoringPart::Accessory].index =
        SkinManager::Find(ColoringPart::Accessory, profile.LocalAccessoryName, profile.LocalAccessoryIndex);
    ForEachColor(profile, [&](ColoringPart part, size_t slot, const SavedVector& saved) {
        look[part].colors[slot] = saved;
    });
    PreviewColor(ColoringPart::Skin, 0, {});
}

void LocalSkin::WriteProfile(LocalSaveObject& profile) {
    const Appearance& look = Look;
    profile.IsBean = look.IsBean();
    profile.LocalHatIndex = look[ColoringPart::Hat].index;
    profile.LocalHatName = SkinManager::NameOf(ColoringPart::Hat, profile.LocalHatIndex);
    profile.LocalOutfitIndex = look[ColoringPart::Outfit].index;
    profile.LocalOutfitName = SkinManager::NameOf(ColoringPart::Outfit, profile.LocalOutfitIndex);
    profile.LocalAccessoryIndex = look[ColoringPart::Accessory].index;
    profile.LocalAccessoryName = SkinManager::NameOf(ColoringPart::Accessory, profile.LocalAccessoryIndex);
    ForEachColor(profile, [&](ColoringPart part, size_t slot, SavedVector& saved) {
        saved = look[part].colors[slot];
    });
}
