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

// Finds the direction of an edge from the corners of the pixel, and mixes along it. Where there is none, a pixel that
// stands out is a speck of something far away, and mixes with those around it.
vec3 Smoothed() {
    vec2 step = 1.0 / pixels.xy;
    float a = texture(sceneColor, at + vec2(-0.5, -0.5) * step).g;
    float b = texture(sceneColor, at + vec2(0.5, -0.5) * step).g;
    float c = texture(sceneColor, at + vec2(-0.5, 0.5) * step).g;
    float d = texture(sceneColor, at + vec2(0.5, 0.5) * step).g;
    vec2 along = vec2(c + d - a - b, a + c - b - d);
    float steep = max(abs(along.x), abs(along.y)), slant = min(abs(along.x), abs(along.y));
    along = clamp(along / (slant + 0.02), -2.0, 2.0) * 0.5;
    along = mix(vec2(0.45), along, clamp(steep * 20.0 - 1.0, 0.0, 1.0)) * step;
    return 0.5 * (texture(sceneColor, at - along).rgb + texture(sceneColor, at + along).rgb);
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
    color = mix(color, color * color * (3.0 - 2.0 * color), 0.3); // a little more contrast
    color = mix(vec3(Brightness(color)), color, _Saturation);
    vec2 fromMiddle = (at - 0.5) * 2.0;
    color = mix(color, _Vignette.rgb, clamp(dot(fromMiddle, fromMiddle) * 0.5 * _Vignette.a, 0.0, 1.0));
    pixel = vec4(color, 1.0);
#endif
}
#endif
