#pragma once
#include "engine/core/World.h"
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
    static constexpr int LateOrder = 100;        // the view has turned by then
    static inline Static<bool> IsTracking{true}; // the player wants to see the mark

protected:
    void OnFrame() override;
    void OnLateFrame() override;

private:
    void Refresh();
    void GiveWay(bool isCovered); // to the chat
    void Praise();
    void ShowTutorial(const Tutorial& tutorial);
    void ShowObjective(const Objective& objective);
    void Write(const Objective& objective);
    void Write(const std::string& title, const std::string& task, const std::string& hint);
    void Point(const Object* target, Vec3 place); // a place for no target
    Vec3 PlaceOfMark() const;
    void WriteMark(bool isBehind);

    // ---- Template
    Ref<Object> _panel;
    Ref<Label> _title, _task, _hint;
    Ref<ScreenRect> _marker;
    Ref<Label> _markerText;

    // ---- State
    double _nextRefresh = 0, _praisedUntil = 0; // real time
    int _island = -1;
    const Tutorial* _shownTutorial = nullptr;
    Objective _objective; // that _taskText tells
    std::string _taskText, _label;
    Ref<Object> _target;
    Vec3 _place; // of the mark, or from the target to it
    float _distance = 0;
    bool _isPointing = false;
    // What the mark says.
    std::string _shownLabel;
    int _shownMetres = 0;
    bool _isShownBehind = false;
};
