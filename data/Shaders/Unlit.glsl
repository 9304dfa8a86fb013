// Flat pictures and ribbons that shine by themselves or lie on something lit: marks, beams, tracers.
#keywords SHAPE QUADS
#include "Frame.glsl"

uniform vec4 _BaseColor; // 1 1 1 1
uniform sampler2D _BaseMap;

#ifdef VERTEX
#ifdef QUADS
#include "Quad.glsl"
#else
#include "Mesh.glsl"
#endif
#include "Air.glsl"
out vec4 color;
out vec4 hazy;
out vec2 uv;

void main() {
#ifdef QUADS
    vec3 place = quadPosition;
    color = quadColor * _BaseColor;
    uv = quadUv;
#else
    vec3 place = MeshPlace(MeshPose());
    color = meshColor * _BaseColor;
    uv = meshUv;
#endif
    hazy = Air(place);
    gl_Position = toClip * vec4(place, 1.0);
}

#else
in vec4 color;
in vec4 hazy;
in vec2 uv;
out vec4 pixel;

void main() {
#ifdef SHAPE
    pixel = vec4(1.0);
#else
    vec4 seen = color * texture(_BaseMap, uv);
    pixel = vec4(ToScreen(ToLinear(seen.rgb) * hazy.w + hazy.rgb), seen.a);
#endif
}
#endif
