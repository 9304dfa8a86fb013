// What the eye sees through the scope of a gun: a bright round world in a dark tube.
#include "Frame.glsl"

uniform vec2 _SniperAimPos; // 0.5 0.5    // its middle, as a share of the picture
uniform float _SniperScale; // 1    // how close the eye is

#include "OnScreen.glsl"

#ifdef VERTEX
void main() { PlaceQuad(); }
#else
void main() {
    const float Radius = 0.44, Edge = 0.004, Shade = 0.13; // as shares of the height
    float away = length((gl_FragCoord.xy - _SniperAimPos * pixels.xy) / pixels.y) / _SniperScale;
    float tube = smoothstep(Radius - Edge, Radius, away);
    float shade = smoothstep(Radius - Shade, Radius, away);
    pixel = vec4(mix(vec3(0.02, 0.05, 0.09), vec3(0.012, 0.014, 0.02), tube), color.a * max(tube, 0.75 * shade * shade));
}
#endif
