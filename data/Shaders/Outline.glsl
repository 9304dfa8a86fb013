// Around what shows in a mask.
#include "Frame.glsl"

uniform vec4 _Color; // 1 0.93 0.6 1
uniform float _Width; // 0.0028    // as part of the picture's height

#ifdef VERTEX
#include "Screenful.glsl"
out vec2 at;
void main() {
    gl_Position = vec4(ScreenfulCorner(), 0.0, 1.0);
    at = gl_Position.xy * 0.5 + 0.5;
}

#else
uniform sampler2D sceneColor;
in vec2 at;
out vec4 pixel;

void main() {
    vec2 step = max(_Width, 1.2 / pixels.y) * vec2(pixels.y / pixels.x, 1.0), across = step * 0.7;
    float near = 0.0;
    near += texture(sceneColor, at + vec2(step.x, 0.0)).r + texture(sceneColor, at - vec2(step.x, 0.0)).r;
    near += texture(sceneColor, at + vec2(0.0, step.y)).r + texture(sceneColor, at - vec2(0.0, step.y)).r;
    near += texture(sceneColor, at + across).r + texture(sceneColor, at - across).r;
    near += texture(sceneColor, at + vec2(across.x, -across.y)).r + texture(sceneColor, at + vec2(-across.x, across.y)).r;
    pixel = vec4(_Color.rgb, _Color.a * clamp(near, 0.0, 1.0) * (1.0 - texture(sceneColor, at).r));
}
#endif
