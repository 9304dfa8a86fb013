#include "engine/recipes/Pose.h"
#include "engine/math/Matrix.h"

MeshData Posed(MeshData mesh, const std::map<std::string, Quat>& turns) {
    struct Place {
        Vec3 position;
        Quat rotation;
    };
    std::vector<Place> rest, posed;
    for (const MeshData::Bone& bone : mesh.bones) {
        auto turn = turns.find(bone.name);
        Quat turned = turn == turns.end() ? bone.rotation : bone.rotation * turn->second;
        auto below = [&](const std::vector<Place>& places, Quat rotation) -> Place {
            if (bone.parent < 0) return {bone.position, rotation};
            const Place& parent = places[bone.parent];
            return {parent.position + parent.rotation * bone.position, parent.rotation * rotation};
        };
        rest.push_back(below(rest, bone.rotation));
        posed.push_back(below(posed, turned));
    }
    if (mesh.bones.empty()) return mesh;
    for (MeshData::Vertex& vertex : mesh.vertices) {
        Vec3 position, normal;
        for (int i = 0; i < 4; i++) {
            const Place &from = rest[vertex.bones[i]], &to = posed[vertex.bones[i]];
            Quat change = to.rotation * from.rotation.Inverse();
            float weight = static_cast<float>(vertex.weights[i]) / 255;
            position += (to.position + change * (vertex.position - from.position)) * weight;
            normal += change * vertex.normal * weight;
        }
        vertex.position = position;
        vertex.normal = normal.Normalized();
    }
    return mesh;
}
