#pragma once
#include "core/Appearance.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class CharacterVisual;
struct LocalSaveObject;

// How this device's player wants to look: chosen in the main menu, where a figure shows it, kept in the profile, and told
// to the host whenever a game is entered.
class LocalSkin : public Component {
    COMPONENT(LocalSkin, Component)
public:
    static inline Static<Appearance> Look;

    static void SetLocalColor(ColoringPart part, int slot, Vec3 to);
    // On the figure only, until something else is shown; zeros for what is chosen.
    static void PreviewColor(ColoringPart part, int slot, Vec3 color);
    // Puts on what comes so many pieces later, in its own colors.
    static void ChangeMesh(ColoringPart part, int toChange);
    static void SetIsBean(bool toBean);

protected:
    void OnCreate() override;

private:
    void ReadProfile(const LocalSaveObject& profile);
    void WriteProfile(LocalSaveObject& profile);

    static inline Static<Ref<LocalSkin>> _instance;
    Ref<CharacterVisual> _figure;
};
