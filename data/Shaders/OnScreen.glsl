// What stands on screens. Only those in the world are far enough away for haze.
#ifdef VERTEX
#include "Quad.glsl"
#include "Air.glsl"
out vec4 color;
out vec4 hazy;
out vec2 uv;

void PlaceQuad() {
    color = quadColor;
    uv = quadUv;
    hazy = air.w > 0.0 ? Air(quadPosition) : vec4(0.0, 0.0, 0.0, 1.0);
    gl_Position = toClip * vec4(quadPosition, 1.0);
}

#else
in vec4 color;
in vec4 hazy;
in vec2 uv;
out vec4 pixel;

vec4 InHaze(vec4 seen) {
    if (hazy.w < 1.0) seen.rgb = sqrt(ToLinear(seen.rgb) * hazy.w + ToLinear(ToScreen(hazy.rgb)));
    return seen;
}
#endif
