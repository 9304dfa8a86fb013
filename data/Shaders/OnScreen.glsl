// What stands on screens. Only those in the world are far enough away for haze.
#keywords HAZE
#ifdef VERTEX
#include "Quad.glsl"
#include "Air.glsl"
out vec4 color;
out vec4 hazy;
out vec2 uv;

void PlaceQuad() {
    color = quadColor;
    uv = quadUv;
#ifdef HAZE
    hazy = Air(quadPosition);
#endif
    gl_Position = toClip * vec4(quadPosition, 1.0);
}

#else
in vec4 color;
in vec4 hazy;
in vec2 uv;
out vec4 pixel;

vec4 InHaze(vec4 seen) {
#ifdef HAZE
    seen.rgb = sqrt(ToLinear(seen.rgb) * hazy.w + ToLinear(ToScreen(hazy.rgb)));
#endif
    return seen;
}
#endif
