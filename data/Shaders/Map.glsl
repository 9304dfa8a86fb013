// A round map with the player in the middle and the player's direction at the top. A beam turns around it, as on a
// radar.
#include "Frame.glsl"

uniform sampler2D _MainTex; // the chart
uniform vec4 _ChartPlace; // 0 0 1 1    // its middle and its size, in hundreds of metres
uniform float _Reach; // 0.107    // from the middle to the rim, at a zoom of 1
uniform float _MapZoom; // 15
uniform vec2 _PlayerOffset; // 0 0    // where the middle is
uniform float _PlayerRotation; // 0    // degrees
uniform float _RadarRotation; // 0    // turns

// Middles of islands that aren't on the chart yet, two in each.
uniform vec4 _Unknown1; // 99 99 99 99
uniform vec4 _Unknown2; // 99 99 99 99

#include "OnScreen.glsl"

#ifdef VERTEX
void main() { PlaceQuad(); }
#else
float IslandAround(vec2 place, vec2 middle) { return 1.0 - smoothstep(1.9, 2.1, distance(place, middle)); }

void main() {
    const float Turn = 6.2831853;
    vec2 at = uv * 2.0 - 1.0;
    float away = length(at), edge = fwidth(away);
    float heading = radians(_PlayerRotation), s = sin(heading), c = cos(heading);
    vec2 way = vec2(c * at.x + s * at.y, c * at.y - s * at.x); // east and north

    vec2 place = _PlayerOffset + way * _Reach * _MapZoom;
    vec3 seen = texture(_MainTex, (place - _ChartPlace.xy) / _ChartPlace.zw + 0.5).rgb;
    float unknown = max(max(IslandAround(place, _Unknown1.xy), IslandAround(place, _Unknown1.zw)),
                        max(IslandAround(place, _Unknown2.xy), IslandAround(place, _Unknown2.zw)));
    seen = mix(seen, texture(_MainTex, vec2(0.0)).rgb, unknown); // in its corner is only the sea
    float ring = 1.0 - smoothstep(edge, 2.0 * edge, abs(fract(away * 3.0 + 0.5) - 0.5) / 3.0);
    seen = mix(seen, vec3(1.0), 0.22 * ring);
    float behind = fract(_RadarRotation - atan(way.x, way.y) / Turn); // turns since the beam was there
    seen = mix(seen, vec3(0.85, 1.0, 0.93), 0.6 * pow(1.0 - behind, 7.0));

    pixel = InHaze(vec4(seen, 1.0) * color);
    pixel.a *= 1.0 - smoothstep(1.0 - 2.0 * edge, 1.0, away);
}
#endif
