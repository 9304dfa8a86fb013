// Open water as it is seen from above, the same near the viewer and at the horizon.
uniform sampler2D patterns;

// Small waves: how the surface leans in x and z. They grow as the water nears, and lie flat in the distance.
vec2 Ripples(vec2 at, float distance) {
    float time = viewer.w;
    vec2 a = texture(patterns, at * 0.045 + time * vec2(0.011, 0.006)).rg;
    vec2 b = texture(patterns, at * 0.13 - time * vec2(0.012, 0.017)).gr;
    return (a + b - 1.0) * (0.6 / (1.0 + distance * 0.02));
}

// `body` is the color of the water itself.
vec3 SeaColor(vec3 body, vec3 way, vec2 lean, out float mirror) {
    vec3 normal = normalize(vec3(lean.x, 1.0, lean.y));
    float steep = clamp(-dot(way, normal), 0.0, 1.0), grazing = 1.0 - steep;
    mirror = grazing * grazing;
    mirror = 0.02 + 0.75 * mirror * mirror * grazing;
    vec3 back = reflect(way, normal);
    back.y = abs(back.y);
    float glint = clamp((dot(back, toSun.xyz) - 0.96) * 25.0, 0.0, 1.0);
    glint *= glint * glint;
    return mix(body * (skylight.rgb * 0.6 + sunColor.rgb * 0.5), SkyColor(back) + SunGlow(back), mirror) +
           sunColor.rgb * (glint * glint * min(0.12 + 3.0 * mirror, 0.9));
}
