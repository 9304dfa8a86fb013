// Sky, sun and clouds, behind everything.
#include "Frame.glsl"

#ifdef VERTEX
#include "Screenful.glsl"
out vec3 direction;
void main() {
    vec2 corner = ScreenfulCorner();
    vec4 far = inverse(toClip) * vec4(corner, 1.0, 1.0);
    direction = far.xyz / far.w;
    gl_Position = vec4(corner, 1.0, 1.0);
}

#else
#include "Air.glsl"
#include "Sea.glsl"
in vec3 direction;
out vec4 pixel;

void main() {
    vec3 way = normalize(direction);
    vec3 glow = SunGlow(way);
    float toDisc = clamp((dot(way, toSun.xyz) - 0.97) / 0.03, 0.0, 1.0), corona = toDisc * toDisc;
    corona *= corona;
    vec3 color = SkyColor(way) + glow + sunColor.rgb * (0.6 * corona * corona + clamp(toDisc * 100.0 - 98.0, 0.0, 1.0) * 4.0);

    vec2 at = way.xz / (max(way.y, 0.0) + 0.12) * 0.09;
    float thick = textureLod(patterns, at + clouds.yz, 0.0).r * 0.65 +
                  textureLod(patterns, at * 2.3 + clouds.yz * 1.7, 0.0).g * 0.35 + clouds.x - 1.0;
    float cover = clamp(thick * 11.0, 0.0, 1.0) * clamp(way.y * 8.0 - 0.16, 0.0, 1.0);
    vec3 cloud = mix(vec3(1.0), sky[1].rgb * 0.5 + 0.42, clamp(thick * 3.3, 0.0, 1.0)) + glow;
    color = mix(color, cloud, cover * 0.9);

    // Below the horizon the sea goes on where its surface isn't drawn any more.
    float distance = (viewer.y - sea.w) / max(-way.y, 1e-4), mirror;
    vec4 air = Air(way * distance);
    vec3 water = SeaColor(sea.rgb, way, Ripples(way.xz * distance + viewer.xz, distance), mirror) * air.w + air.rgb;
    color = way.y < 0.0 && distance > 0.0 ? water : color;
    pixel = vec4(ToScreen(color), 1.0);
}
#endif
