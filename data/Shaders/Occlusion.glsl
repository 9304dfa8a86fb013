// Darkens corners, found by comparing depths around each pixel.
#include "Frame.glsl"

uniform float _Reach; // 0.5    // metres
uniform vec4 _Dark; // 0.45 0.4 0.55 1

#ifdef VERTEX
#include "Screenful.glsl"
void main() { gl_Position = vec4(ScreenfulCorner(), 0.0, 1.0); }

#else
#include "Depth.glsl"
out vec4 pixel;

void main() {
    float here = SceneDistance(), hidden = 0.0;
    float radius = clamp(_Reach * pixels.y / here, 2.0, 40.0);
    // Four pixels that are drawn together look into different directions and share what they find: with few directions,
    // pale copies of a post would stand beside it.
    vec2 odd = mod(floor(gl_FragCoord.xy), 2.0);
    // Opposite pairs, so that slopes cancel out; where flat ground merely bends, nothing is hidden.
    for (float i = (odd.x + 2.0 * odd.y) / 4.0; i < 8.0; i++) {
        float angle = 9.6 * i;
        vec2 way = trunc(vec2(cos(angle), sin(angle)) * radius * (0.15 + 0.11 * i));
        float a = here - SceneDistance(way), b = here - SceneDistance(-way);
        float nearer = (a + b) / _Reach;
        hidden += (1.6 - 0.15 * i) * clamp(nearer * 4.0 - 0.6, 0.0, 1.0) * clamp(2.0 - max(a, b) / _Reach, 0.0, 1.0);
    }
    hidden += dFdx(hidden) * (0.5 - odd.x);
    hidden += dFdy(hidden) * (0.5 - odd.y);
    float air = exp(-here * (air.w * 2.0 + 0.01));
    pixel = vec4(mix(vec3(1.0), _Dark.rgb, min(hidden * 0.11, 1.0) * air), 1.0);
}
#endif
