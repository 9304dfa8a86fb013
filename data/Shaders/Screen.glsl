// Pictures on screens.
#include "Frame.glsl"

uniform sampler2D _MainTex;

#ifdef VERTEX
#include "Quad.glsl"
out vec4 color;
out vec2 uv;

void main() {
    color = quadColor;
    uv = quadUv;
    gl_Position = toClip * vec4(quadPosition, 1.0);
}

#else
in vec4 color;
in vec2 uv;
out vec4 pixel;

void main() { pixel = texture(_MainTex, uv) * color; }
#endif
