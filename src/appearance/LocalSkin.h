#pragma once
#include "core/Appearance.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"

struct LocalSaveObject;

// How the local player wants to look. The player chooses it in the main menu; it is saved in the profile and sent to
// the host when the player joins a game.
class LocalSkin : public Component {
    COMPONENT(LocalSkin, Component)
public:
    static inline Static<Appearance> Look;
    // Raised with the look that the figure in the menu should show.
    static inline Static<Event<const Appearance&>> OnShown;

    static Vec3 GetUV(ColoringPart part, int slot) { return (*Look)[part].colors[static_cast<size_t>(slot)]; }
    static void SetLocalColor(ColoringPart part, int slot, Vec3 to);
    // Shows a color without choosing it, until something else is shown. Zeros show the chosen color again.
    static void PreviewColor(ColoringPart part, int slot, Vec3 color);
    // Puts on another piece, `toChange` places further in the list, with its standard colors.
    static void ChangeMesh(ColoringPart part, int toChange);
    static void SetIsBean(bool toBean);

protected:
    void OnCreate() override;

private:
    void ReadProfile(const LocalSaveObject& profile);
    void WriteProfile(LocalSaveObject& profile);
};
