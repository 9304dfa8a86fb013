#include "engine/graphics/MeshUpload.h"
#include "engine/graphics/Arrivals.h"
#include "engine/graphics/DrawList.h"
#include "engine/scene/Time.h"
#include <algorithm>

using Vertex = MeshData::Vertex;

static constexpr size_t BytesAtOnce = 1 << 20; // that are sent ahead in one frame

// The numbers are those in the shaders.
enum Attribute { Position, Normal, Uv, VertexColor, Bones, Weights, FirstPoseRow };

static const void* Offset(size_t bytes) { return reinterpret_cast<const void*>(bytes); }

static Arrivals<const Mesh>& ArrivingMeshes() {
    static Arrivals<const Mesh> arrivals;
    return arrivals;
}

MeshUpload& MeshUpload::Begin(const Mesh& mesh, bool isModel) {
    auto upload = std::make_unique<MeshUpload>();
    MeshUpload& begun = *upload;
    begun._coming = CoarseMesh::Make(mesh.Shared(), isModel);
    mesh.upload = std::move(upload);
    return begun;
}

void MeshUpload::SendAhead() {
    Mesh::PrepareUpload = [](const Mesh& mesh) {
        Begin(mesh, true);
        ArrivingMeshes().Add(mesh);
    };
    for (size_t sent = 0; sent < BytesAtOnce; ArrivingMeshes().Done()) {
        const Mesh* mesh = ArrivingMeshes().First();
        auto* upload = mesh ? static_cast<MeshUpload*>(mesh->upload.get()) : nullptr;
        if (!upload || !upload->_coming->isDone) return;
        if (!upload->_vertexBuffer.Exists()) sent += upload->Send(mesh->Data());
    }
}

MeshUpload& MeshUpload::Of(const Mesh& mesh) {
    auto* known = static_cast<MeshUpload*>(mesh.upload.get());
    MeshUpload& upload = known ? *known : Begin(mesh, !mesh.Path().empty());
    const CoarseMesh::Order& coming = *upload._coming;
    if (Time::IsSteady()) coming.isDone.wait(false); // each run shows the same
    static uint32_t last = 0;
    if (upload._number == 0) upload._number = ++last;
    bool hasMore = coming.isDone && upload._levels.size() <= coming.result.levels.size();
    if (!upload._vertexBuffer.Exists() || (hasMore && Gpu::TakeTurn())) upload.Send(mesh.Data());
    return upload;
}

template<class T> static void Fill(GLenum buffer, const std::vector<T>& first, const std::vector<T>& second) {
    auto size = static_cast<GLsizeiptr>(first.size() * sizeof(T)),
         rest = static_cast<GLsizeiptr>(second.size() * sizeof(T));
    glBufferData(buffer, size + rest, rest > 0 ? nullptr : first.data(), GL_STATIC_DRAW);
    if (rest == 0) return;
    glBufferSubData(buffer, 0, size, first.data());
    glBufferSubData(buffer, size, rest, second.data());
}

// One vertex array for all meshes, though each could have its own: where a processor draws, the driver would build every
// shader twice, for arrays that have changed and for those that haven't.
static GLuint Layout() {
    static GpuObject layout(GpuObject::VertexArray);
    if (layout.Exists()) return layout.Id();
    layout.Make();
    Gpu::UseVertices(layout.Id());
    for (GLuint attribute = Position; attribute < FirstPoseRow + 3; attribute++)
        glEnableVertexAttribArray(attribute);
    for (GLuint row = 0; row < 3; row++) glVertexAttribDivisor(FirstPoseRow + row, 1);
    return layout.Id();
}

// Returns how many bytes that were. The coarse levels follow later if they aren't ready.
size_t MeshUpload::Send(const MeshData& data) {
    static const CoarseMesh none;
    const CoarseMesh& coarse = _coming->isDone ? _coming->result : none;
    _levels = {{0, data.indices.size(), 0}};
    for (const CoarseMesh::Level& level : coarse.levels)
        _levels.push_back({data.indices.size() + level.first, level.count, level.error});
    _sways = std::any_of(data.vertices.begin(), data.vertices.end(),
                         [](const Vertex& vertex) { return vertex.uv.y > 0; });

    _vertexBuffer.Make();
    _indexBuffer.Make();
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer.Id());
    Fill(GL_ARRAY_BUFFER, data.vertices, coarse.vertices);
    Gpu::UseVertices(Layout());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer.Id());
    Fill(GL_ELEMENT_ARRAY_BUFFER, data.indices, coarse.indices);
    return (data.vertices.size() + coarse.vertices.size()) * sizeof(Vertex) +
           (data.indices.size() + coarse.indices.size()) * sizeof(uint32_t);
}

uint8_t MeshUpload::LevelFor(float error) const {
    uint8_t level = 0;
    while (level + 1u < _levels.size() && _levels[level + 1u].error <= error) level++;
    return level;
}

void MeshUpload::Draw(int level, GLuint poses, uint32_t first, uint32_t count) {
    Gpu::UseVertices(Layout());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer.Id());
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer.Id());
    auto use = [](GLuint attribute, int size, GLenum type, bool isFraction, size_t offset) {
        glVertexAttribPointer(attribute, size, type, isFraction, sizeof(Vertex), Offset(offset));
    };
    use(Position, 3, GL_FLOAT, false, offsetof(Vertex, position));
    use(Normal, 3, GL_FLOAT, false, offsetof(Vertex, normal));
    use(Uv, 2, GL_FLOAT, false, offsetof(Vertex, uv));
    use(VertexColor, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, color));
    use(Bones, 4, GL_UNSIGNED_BYTE, false, offsetof(Vertex, bones));
    use(Weights, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, weights));
    glBindBuffer(GL_ARRAY_BUFFER, poses);
    for (GLuint row = 0; row < 3; row++)
        glVertexAttribPointer(FirstPoseRow + row, 4, GL_FLOAT, false, sizeof(MeshPose),
                              Offset(first * sizeof(MeshPose) + row * sizeof(Vec4)));
    glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(_levels[level].count), GL_UNSIGNED_INT,
                            Offset(_levels[level].first * sizeof(uint32_t)), static_cast<GLsizei>(count));
}
