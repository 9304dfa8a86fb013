// Eight triangles from the horizon all around to the point above or below the viewer, behind everything.
uniform float _Side; // 1    // -1 below
out vec3 direction;

void PlaceTentCorner() {
    float around = float(gl_VertexID / 3 + gl_VertexID % 3) * 0.7853982;
    direction = gl_VertexID % 3 == 0 ? vec3(0.0, _Side, 0.0) : vec3(cos(around), 0.0, sin(around));
    gl_Position = (toClip * vec4(direction * pixels.z * 4.0, 1.0)).xyww;
}
