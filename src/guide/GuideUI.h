#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include "guide/IslandWalkthrough.h"

class Label;
class Toggle;
class WorldMark;

// Tells what the players should do next on this island. A mark shows the place.
class GuideUI : public Component {
    COMPONENT(GuideUI, Component)
public:
    static constexpr int LateOrder = 100;        // the view has turned by then
    static inline Static<bool> IsTracking{true}; // the player wants to see the mark

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    void Refresh();
    void Write(const Objective& objective);
    void Write(const std::string& title, const std::string& task, const std::string& hint);
    void Point(const Object* target, Vec3 place); // `place` counts only if there is no target
    Vec3 PlaceOfMark() const;

    // ---- Template
    Ref<Object> _panel;
    Ref<Label> _title, _task, _hint;
    Ref<Toggle> _tracking; // whether the player wants to see the mark
    Ref<WorldMark> _marker;

    // ---- State
    double _nextRefresh = 0; // real time
    int _island = -1;
    Objective _objective; // what _taskText was written for
    std::string _taskText, _label;
    Ref<Object> _target;
    Vec3 _place; // the mark's place, relative to the target if there is one
    bool _isPointing = false;
};
