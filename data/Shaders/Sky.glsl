// Sky, sun and clouds.
#include "Frame.glsl"

#ifdef VERTEX
#include "Tent.glsl"
void main() { PlaceTentCorner(); }

#else
#include "Air.glsl"
uniform sampler2D patterns;
in vec3 direction;
out vec4 pixel;

void main() {
    vec3 way = normalize(direction);
    vec3 glow = SunGlow(way);
    float toDisc = clamp((dot(way, toSun.xyz) - 0.97) / 0.03, 0.0, 1.0), corona = toDisc * toDisc;
    corona *= corona;
    vec3 color = SkyColor(way) + glow + sunColor.rgb * (0.6 * corona * corona + clamp(toDisc * 100.0 - 98.0, 0.0, 1.0) * 4.0);

    vec2 at = way.xz / (max(way.y, 0.0) + 0.2) * 0.17;
    float thick = textureLod(patterns, at + clouds.yz, 0.0).r * 0.65 +
                  textureLod(patterns, at * 2.3 + clouds.yz * 1.7, 0.0).g * 0.35 + clouds.x - 1.0;
    float cover = clamp(thick * 8.0, 0.0, 1.0) * clamp(way.y * 8.0 - 0.16, 0.0, 1.0);
    vec3 lit = mix(vec3(1.0), sunColor.rgb / sunColor.r, 0.6);
    vec3 cloud = mix(lit, sky[1].rgb * 0.5 + 0.42, clamp(thick * 3.3, 0.0, 1.0)) + glow;
    color = mix(color, cloud, cover * 0.9);
    pixel = vec4(ToScreen(mix(color, air.rgb * (1.0 + 0.6 * way.y), Murk())), 1.0);
}
#endif
