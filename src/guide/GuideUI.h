#pragma once
#include "engine/scene/Component.h"
#include "guide/IslandWalkthrough.h"

class Label;
class ScreenRect;
class Tutorial;

// Tells what to do next: to a new player step by step, then what the present island asks for. Over the place where that is
// stands a mark; at the edge of the screen when it is elsewhere.
class GuideUI : public Component {
    COMPONENT(GuideUI, Component)
public:
    static constexpr int LateOrder = 100; // the view has turned by then

protected:
    void OnFrame() override;
    void OnLateFrame() override;

private:
    void Refresh();
    void GiveWay(bool isCovered); // to the chat
    void Praise();
    void ShowTutorial(const Tutorial& tutorial);
    void ShowObjective();
    void Write(const std::string& title, const std::string& task, const std::string& hint);
    void Point(const std::string& label, const Object* target, Vec3 place);

    // ---- Template
    Ref<Object> _panel;
    Ref<Label> _title, _task, _hint;
    Ref<ScreenRect> _marker;
    Ref<Label> _markerText;

    // ---- State
    double _nextRefresh = 0, _praisedUntil = 0; // real time
    const Tutorial* _shownTutorial = nullptr;
    Ref<Object> _target;
    Vec3 _place; // of the mark, or from the target to it
    bool _isPointing = false;
};
