// Eight triangles from the horizon all around to the point above or below the viewer, behind everything.
uniform float _Side; // 1    // -1 below

vec3 TentCorner() {
    if (gl_VertexID % 3 == 0) return vec3(0.0, _Side, 0.0);
    float around = float(gl_VertexID / 3 + gl_VertexID % 3) * 0.7853982;
    return vec3(cos(around), 0.0, sin(around));
}
