#pragma once
#include "engine/graphics/Renderer.h"

// A ribbon through some points that always shows its flat side: ropes, fishing lines, beams.
class LineRenderer : public Renderer {
    COMPONENT(LineRenderer, Renderer)
public:
    const std::vector<Vec3>& Points() const { return _points; }
    void SetPointCount(size_t count) { _points.resize(count); }
    void SetPoint(size_t index, Vec3 point) { _points.at(index) = point; }

    // In metres, and the same all the way.
    void SetWidth(float width) { _width = Curve::Constant(width); }
    void SetColor(Color color) { _color.keys = {{0, color}}; }

protected:
    void OnCreate() override;
    Bounds GetBounds() const override;
    bool IsInWorldSpace() const override { return true; }
    void Draw(DrawList& list) override;

    std::vector<Vec3> _points;

private:
    bool _inWorld = true; // where the points are; else in the space of the object
    Curve _width = Curve::Constant(0.05f);
    Gradient _color; // both from the first point, 0, to the last one, 1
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
    float _seconds = 0.5f;      // that each place stays
    float _spacing = 0.1f;      // metres between two of them
    std::vector<double> _times; // of the points
};
