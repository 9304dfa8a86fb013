#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class ScreenRect;

// Puts the buttons for thumbs, which are children of its object, where the player wants them. The preferences remember
// it, MobileControlEditor changes it.
class MobileControlLayout : public Component {
    COMPONENT(MobileControlLayout, Component)
public:
    static inline Static<Ref<MobileControlLayout>> Instance; // the newest one

    // What the player wants different about a button.
    struct Setting {
        struct Offset {
            RECORD(Offset)
            float x = 0, y = 0;
        };
        RECORD(Setting)
        std::string id; // the button's name
        Offset offset;  // in widths and heights of the screen
        float size = 1, opacity = 1;
    };
    static constexpr Vec2 SizeRange{0.5f, 1.5f}, OpacityRange{0.2f, 1};

    struct Control {
        std::string_view use, label; // for its icon, and in the texts
        Ref<ScreenRect> button;
        Vec2 position; // without any setting, like the next
        Vec3 scale;
        Setting setting;

        // The button, or a copy of it on another screen. All of it stays visible, whatever the size of the window.
        void Place(ScreenRect& copy) const;
        // Takes over where the copy has been moved to.
        void TakeOffset(const ScreenRect& copy);
    };
    const std::vector<Control>& Controls() const { return _controls; }

    void Save(const std::vector<Control>& controls);
    void Hide(); // until Apply
    void Apply();

protected:
    void OnCreate() override { Instance = this; }
    void OnStart() override;
    void OnLateFrame() override;

private:
    void ReadSaved();

    std::vector<Control> _controls;
    Vec2 _screen; // that they were placed for
    bool _isHidden = false;
};
