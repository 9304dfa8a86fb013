#pragma once
#include "engine/graphics/Renderer.h"

// A ribbon through some points that always shows its flat side: ropes, fishing lines, beams.
class LineRenderer : public Renderer {
    COMPONENT(LineRenderer, Renderer)
public:
    void SetPointCount(size_t count) { _points.resize(count); }
    void SetPoint(size_t index, Vec3 point) { _points.at(index) = point; }

protected:
    void OnCreate() override;
    Bounds GetBounds() const override;
    bool IsInWorldSpace() const override { return true; }
    void Draw(DrawList& list) override;

    std::vector<Vec3> _points;

private:
    bool _inWorld = true; // the points are places in the world; otherwise in the object's space
    // From the first point, 0, to the last one, 1.
    Curve _width = Curve::Constant(0.05f); // metres
    Gradient _color;
};

// A ribbon that an object leaves behind in the air while it moves.
class TrailRenderer : public LineRenderer {
    COMPONENT(TrailRenderer, LineRenderer)
public:
    void Clear();

protected:
    void OnEnable() override;
    void OnLateFrame() override;

private:
    float _seconds = 0.5f;      // seconds that each point stays
    std::vector<double> _times; // when each point was made
};
