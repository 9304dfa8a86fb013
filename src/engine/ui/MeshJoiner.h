#pragma once
#include "engine/ui/ScreenMesh.h"

// Joins the meshes of a screen's graphics into one with few parts. Quads with the same look are drawn together, unless
// another graphic lies between them.
//     joiner.Add(…) for each graphic, from the back to the front;  joiner.Finish(mesh);
class MeshJoiner {
public:
    void Add(const ScreenMesh& mesh, const Mat4& pose, float alpha, const Rect& clip);
    // Writes the result into `mesh`. Then the joiner is empty, but keeps its memory for the next mesh.
    void Finish(ScreenMesh& mesh);

private:
    static constexpr uint32_t None = UINT32_MAX;
    // The quads of one graphic that have the same look.
    struct Piece {
        Rect area;
        uint32_t first, quads, next;
    };
    // Pieces that are drawn together.
    struct Layer {
        ScreenLook look;
        Rect clip, area;
        uint32_t firstPiece, lastPiece, quads;
    };

    Layer& FindLayer(const ScreenLook& look, const Rect& clip, const Rect& area);
    bool IsCovered(const Layer& layer, const Rect& area) const;

    std::vector<QuadVertex> _vertices;
    std::vector<Piece> _pieces;
    std::vector<Layer> _layers;
};
