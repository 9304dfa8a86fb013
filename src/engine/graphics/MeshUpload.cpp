#include "engine/graphics/MeshUpload.h"
#include "engine/graphics/CoarseMesh.h"
#include "engine/graphics/DrawList.h"
#include <algorithm>

using Vertex = MeshData::Vertex;

// Coarser levels for what is far away.
static constexpr float FinestCells = 24;      // from the middle of a mesh to its edge
static constexpr size_t WorthCoarsening = 40; // triangles

// As the shaders number them.
enum Attribute { Position, Normal, Uv, VertexColor, Bones, Weights, FirstPoseRow };

static const void* Offset(size_t bytes) { return reinterpret_cast<const void*>(bytes); }

MeshUpload& MeshUpload::Of(const Mesh& mesh) {
    auto* upload = static_cast<MeshUpload*>(mesh.upload.get());
    if (upload && upload->_array.Exists()) return *upload;
    if (!upload) {
        static uint32_t last = 0;
        mesh.upload = std::make_unique<MeshUpload>();
        upload = static_cast<MeshUpload*>(mesh.upload.get());
        upload->_number = ++last;
    }
    upload->Send(mesh.Data());
    return *upload;
}

void MeshUpload::Send(const MeshData& data) {
    std::vector<Vertex> vertices = data.vertices;
    std::vector<uint32_t> indices = data.indices;
    _levels[0] = {0, indices.size(), 0};
    _levelCount = 1;
    float radius = data.GetBounds().Extents().Length();
    for (float cells = FinestCells; cells > 1 && _levelCount < MaxLevels; cells /= 2) {
        const Level& finer = _levels[_levelCount - 1];
        if (finer.indices < WorthCoarsening * 3) break;
        size_t first = indices.size(), added = AddCoarse(data, radius / cells, vertices, indices);
        // A level that saves little isn't worth its memory.
        if (static_cast<float>(added) < 0.7f * static_cast<float>(finer.indices))
            _levels[_levelCount++] = {first, added, radius / cells / 2};
        else
            indices.resize(first);
    }
    _sways =
        std::any_of(vertices.begin(), vertices.end(), [](const Vertex& vertex) { return vertex.uv.y > 0; });

    _array.Make();
    _vertexBuffer.Make();
    _indexBuffer.Make();
    Gpu::UseVertices(_array.Id());
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer.Id());
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size() * sizeof(Vertex)), vertices.data(),
                 GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer.Id());
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(uint32_t)),
                 indices.data(), GL_STATIC_DRAW);

    auto use = [](GLuint attribute, int size, GLenum type, bool isFraction, size_t offset) {
        glVertexAttribPointer(attribute, size, type, isFraction, sizeof(Vertex), Offset(offset));
    };
    use(Position, 3, GL_FLOAT, false, offsetof(Vertex, position));
    use(Normal, 3, GL_FLOAT, false, offsetof(Vertex, normal));
    use(Uv, 2, GL_FLOAT, false, offsetof(Vertex, uv));
    use(VertexColor, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, color));
    use(Bones, 4, GL_UNSIGNED_BYTE, false, offsetof(Vertex, bones));
    use(Weights, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, weights));
    for (GLuint attribute = Position; attribute < FirstPoseRow + 3; attribute++)
        glEnableVertexAttribArray(attribute);
    for (GLuint row = 0; row < 3; row++) glVertexAttribDivisor(FirstPoseRow + row, 1);
}

int MeshUpload::LevelFor(float error) const {
    int level = 0;
    while (level + 1 < _levelCount && _levels[level + 1].error <= error) level++;
    return level;
}

void MeshUpload::Draw(int level, GLuint poses, uint32_t first, uint32_t count) {
    Gpu::UseVertices(_array.Id());
    glBindBuffer(GL_ARRAY_BUFFER, poses);
    for (GLuint row = 0; row < 3; row++)
        glVertexAttribPointer(FirstPoseRow + row, 4, GL_FLOAT, false, sizeof(MeshPose),
                              Offset(first * sizeof(MeshPose) + row * sizeof(Vec4)));
    glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(_levels[level].indices), GL_UNSIGNED_INT,
                            Offset(_levels[level].first * sizeof(uint32_t)), static_cast<GLsizei>(count));
}
