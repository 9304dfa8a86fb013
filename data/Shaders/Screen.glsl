// Pictures on screens.
#include "Frame.glsl"

uniform sampler2D _MainTex;

#ifdef VERTEX
#include "Quad.glsl"
#include "Air.glsl"
out vec4 color;
out vec4 hazy;
out vec2 uv;

void main() {
    color = quadColor;
    uv = quadUv;
    hazy = air.w > 0.0 ? Air(quadPosition) : vec4(0.0, 0.0, 0.0, 1.0); // only those in the world are far away
    gl_Position = toClip * vec4(quadPosition, 1.0);
}

#else
in vec4 color;
in vec4 hazy;
in vec2 uv;
out vec4 pixel;

void main() {
    pixel = texture(_MainTex, uv) * color;
    if (hazy.w < 1.0) pixel.rgb = sqrt(ToLinear(pixel.rgb) * hazy.w + ToLinear(ToScreen(hazy.rgb)));
}
#endif
