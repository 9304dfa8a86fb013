#pragma once
#include "engine/math/Vector.h"
#include "engine/text/GlyphAtlas.h"

// The outline of a character, in texels, y up. Curves are stored as straight edges.
class GlyphShape {
public:
    void MoveTo(Vec2 point) { _pen = point; }
    void LineTo(Vec2 point);
    void CurveTo(Vec2 control, Vec2 point);
    void CurveTo(Vec2 control1, Vec2 control2, Vec2 point);
    void AddBox(Vec2 min, Vec2 max, bool isHole = false);
    void Clear() { _edges.clear(); }

    // Draws the exact distances to the outline. Where parts of the shape overlap, edges inside it count as outline too.
    void Draw(GlyphPicture& picture) const;

private:
    struct Edge {
        Vec2 from, to;
    };
    Vec2 _pen;
    std::vector<Edge> _edges;
};
