/*
 * Bends a mesh by its bones. The first loop finds where the bones lie at rest and when turned, the
 * second moves each vertex by the weighted changes of its four bones.
 */
#include "engine/recipes/Pose.h"
#include "engine/math/Pose.h"

MeshData Posed(MeshData mesh, const std::map<std::string, Quat>& turns) {
    std::vector<Pose> rest, posed;
    for (const MeshData::Bone& bone : mesh.bones) {
        auto turn = turns.find(bone.name);
        Quat turned = turn == turns.end() ? bone.rotation : bone.rotation * turn->second;
        auto add = [&](std::vector<Pose>& poses, Quat rotation) {
            Pose own{bone.position, rotation};
            // Reads a pose added earlier, so a parent must come before its children.
            poses.push_back(bone.parent < 0 ? own : poses[bone.parent] * own);
        };
        add(rest, bone.rotation);
        add(posed, turned);
    }
    // Without bones the indices in the vertices would point into empty lists.
    if (mesh.bones.empty()) return mesh;
    for (MeshData::Vertex& vertex : mesh.vertices) {
        Vec3 position, normal;
        for (int i = 0; i < 4; i++) {
            const Pose &from = rest[vertex.bones[i]], &to = posed[vertex.bones[i]];
            Quat change = to.rotation * from.rotation.Inverse();
            // The four weights must add up to 255, or the vertex is pulled towards the origin or
            // away from it.
            float weight = static_cast<float>(vertex.weights[i]) / 255;
            position += (to.position + change * (vertex.position - from.position)) * weight;
            normal += change * vertex.normal * weight;
        }
        vertex.position = position;
        vertex.normal = normal.Normalized();
    }
    return mesh;
}
