#pragma once
#include "engine/scene/Component.h"

class ScreenRect;
struct ServerSaveObject;

// The worlds as cards, two on a page, and one more card for a new world.
class OceanSaveView : public Component {
    COMPONENT(OceanSaveView, Component)
public:
    static void Show(Object& host);

protected:
    void OnLateFrame() override;

private:
    void PressWorld(const std::string& world); // the first press chooses it, the second one starts it
    void Choose(const std::string& world);
    void Start();
    void Draw();
    void DrawWorld(const ServerSaveObject& save, int slot, float x);
    void DrawNewWorld();
    void DrawButtons(const std::vector<std::string>& worlds);
    void ConfirmDelete();

    Ref<ScreenRect> card; // holds the whole view; made anew after each change
    std::string selected; // the name of the chosen world
    std::string _pressed; // the last world whose card was pressed
    size_t page = 0;
};
