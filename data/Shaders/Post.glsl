// From the finished picture of the world onto the window.
#keywords SMOOTHED TARGET
#include "Frame.glsl"
uniform sampler2D sceneColor;
uniform float _Saturation; // 1
uniform vec4 _Vignette; // 0 0 0 0

#ifdef VERTEX
#include "Screenful.glsl"
out vec2 at;
void main() {
    vec2 corner = ScreenfulCorner();
    at = corner * 0.5 + 0.5;
    gl_Position = vec4(corner, 0.0, 1.0);
}

#else
in vec2 at;
out vec4 pixel;

float Brightness(vec3 color) { return dot(color, vec3(0.3, 0.6, 0.1)); }

// Finds the direction of an edge from the pixels around, and mixes along it.
vec3 Smoothed() {
    vec2 step = 1.0 / pixels.xy;
    vec3 middle = texture(sceneColor, at).rgb;
    float a = Brightness(texture(sceneColor, at + vec2(-0.5, -0.5) * step).rgb);
    float b = Brightness(texture(sceneColor, at + vec2(0.5, -0.5) * step).rgb);
    float c = Brightness(texture(sceneColor, at + vec2(-0.5, 0.5) * step).rgb);
    float d = Brightness(texture(sceneColor, at + vec2(0.5, 0.5) * step).rgb);
    float here = Brightness(middle);
    float low = min(here, min(min(a, b), min(c, d))), high = max(here, max(max(a, b), max(c, d)));
    if (high - low < max(0.04, high * 0.1)) return middle;
    vec2 along = vec2(c + d - a - b, a + c - b - d);
    along = clamp(along / (min(abs(along.x), abs(along.y)) + 0.01), -6.0, 6.0) * step;
    vec3 near = 0.5 * (texture(sceneColor, at - along / 6.0).rgb + texture(sceneColor, at + along / 6.0).rgb);
    vec3 far = 0.5 * near + 0.25 * (texture(sceneColor, at - along * 0.5).rgb + texture(sceneColor, at + along * 0.5).rgb);
    float value = Brightness(far);
    return value < low || value > high ? near : far;
}

void main() {
#ifdef TARGET
    // Colors lie over nothing there, and are mixed with what is behind them later.
    pixel = texture(sceneColor, at);
    pixel.rgb /= max(pixel.a, 0.004);
#else
#ifdef SMOOTHED
    vec3 color = Smoothed();
#else
    vec3 color = texture(sceneColor, at).rgb;
#endif
    color = mix(vec3(Brightness(color)), color, _Saturation);
    vec2 out_ = (at - 0.5) * 2.0;
    color = mix(color, _Vignette.rgb, clamp(dot(out_, out_) * 0.5 * _Vignette.a, 0.0, 1.0));
    pixel = vec4(color, 1.0);
#endif
}
#endif
