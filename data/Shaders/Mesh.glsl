// Moves a mesh's points by its pose or its bones, and by the wind.
#keywords BENT SWAYING
layout(location = 0) in vec3 meshPosition;
layout(location = 1) in vec3 meshNormal;
layout(location = 2) in vec2 meshUv;
layout(location = 3) in vec4 meshColor;
#ifdef BENT
layout(location = 4) in vec4 meshBones;
layout(location = 5) in vec4 meshWeights;
layout(std140) uniform Bones { vec4 bones[3 * 128]; };
#else
layout(location = 6) in vec4 poseX;
layout(location = 7) in vec4 poseY;
layout(location = 8) in vec4 poseZ;
#endif

mat4x3 MeshPose() {
#ifdef BENT
    vec4 x = vec4(0.0), y = vec4(0.0), z = vec4(0.0);
    for (int i = 0; i < 2; i++) { // recipes give no point more than two bones
        int bone = int(meshBones[i]) * 3;
        x += bones[bone] * meshWeights[i];
        y += bones[bone + 1] * meshWeights[i];
        z += bones[bone + 2] * meshWeights[i];
    }
#else
    vec4 x = poseX, y = poseY, z = poseZ;
#endif
    return mat4x3(x.x, y.x, z.x, x.y, y.y, z.y, x.z, y.z, z.z, x.w, y.w, z.w);
}

vec3 MeshPlace(mat4x3 pose) { return pose * vec4(meshPosition, 1.0); }

// Keeps normals upright on the surface when the pose stretches it.
vec3 MeshNormal(mat4x3 pose) {
    vec3 stretch = vec3(dot(pose[0], pose[0]), dot(pose[1], pose[1]), dot(pose[2], pose[2]));
    return normalize(mat3(pose) * (meshNormal / stretch));
}

// Similar to a sine with a period of 1, but faster.
vec3 Swing(vec3 time) {
    vec3 at = fract(time) * 2.0 - 1.0;
    return at * (1.0 - abs(at)) * 4.0;
}

vec3 Wind(vec3 place, float sway) {
    vec2 at = place.xz + viewer.xz;
    vec3 swing = Swing(viewer.w * vec3(0.27, 0.08, 0.21) + at.x * vec3(0.06, 0.01, 0.05) + at.y * vec3(0.05, 0.01, -0.08));
    return vec3(swing.x, 0.0, swing.z * 0.6) * (sway * (0.6 + 0.4 * swing.y));
}
