#pragma once
#include "core/Appearance.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"

struct LocalSaveObject;

// How this device's player wants to look: chosen in the main menu, kept in the profile, and told to the host whenever a
// game is entered.
class LocalSkin : public Component {
    COMPONENT(LocalSkin, Component)
public:
    static inline Static<Appearance> Look;
    // What a figure that tries it on is to show now.
    static inline Static<Event<const Appearance&>> OnShown;

    static Vec3 GetUV(ColoringPart part, int slot) { return (*Look)[part].colors[static_cast<size_t>(slot)]; }
    static void SetLocalColor(ColoringPart part, int slot, Vec3 to);
    // Only shown, until something else is; zeros for what is chosen.
    static void PreviewColor(ColoringPart part, int slot, Vec3 color);
    // Puts on what comes so many pieces later, in its own colors.
    static void ChangeMesh(ColoringPart part, int toChange);
    static void SetIsBean(bool toBean);

protected:
    void OnCreate() override;

private:
    void ReadProfile(const LocalSaveObject& profile);
    void WriteProfile(LocalSaveObject& profile);
};
