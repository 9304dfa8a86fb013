// Sky, sun and clouds, behind everything.
#include "Frame.glsl"

#ifdef VERTEX
out vec3 direction;
void main() {
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    vec4 far = inverse(toClip) * vec4(corner, 1.0, 1.0);
    direction = far.xyz / far.w;
    gl_Position = vec4(corner, 1.0, 1.0);
}

#else
#include "Air.glsl"
uniform sampler2D patterns;
in vec3 direction;
out vec4 pixel;

void main() {
    vec3 way = normalize(direction);
    vec3 color = SkyColor(way) + SunGlow(way);
    float toDisc = dot(way, toSun.xyz);
    color += sunColor.rgb * (smoothstep(0.9994, 0.9997, toDisc) * 4.0 + pow(max(toDisc, 0.0), 180.0) * 0.7);
    if (way.y > 0.02) {
        vec2 at = way.xz / (way.y + 0.12) * 0.09;
        float thick = texture(patterns, at + clouds.yz).r * 0.65 + texture(patterns, at * 2.3 + clouds.yz * 1.7).g * 0.35;
        float edge = 1.0 - clouds.x;
        float cover = smoothstep(edge, edge + 0.09, thick) * smoothstep(0.02, 0.14, way.y);
        float lit = smoothstep(edge + 0.3, edge, thick);
        vec3 cloud = mix(sky[1].rgb * 0.5 + 0.42, vec3(1.0), lit) + SunGlow(way);
        color = mix(color, cloud, cover * 0.9);
    }
    pixel = vec4(ToScreen(color), 1.0);
}
#endif
