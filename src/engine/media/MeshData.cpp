/*
 * Grows a box over the stored vertex positions; bones have no influence.
 */
#include "engine/media/MeshData.h"

Bounds MeshData::GetBounds() const {
    Bounds bounds;
    for (const Vertex& vertex : vertices) bounds.Add(vertex.position);
    return bounds;
}
