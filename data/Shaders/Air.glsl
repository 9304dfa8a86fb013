// The sky's color, and the haze that hides distant things.
vec3 SkyColor(vec3 direction) {
    float height = sqrt(max(direction.y, 0.0)) * 2.0;
    return mix(mix(sky[0].rgb, sky[1].rgb, min(height, 1.0)), sky[2].rgb, max(height - 1.0, 0.0));
}

// The light that the air scatters towards the viewer around the sun.
vec3 SunGlow(vec3 direction) {
    float near = max(dot(direction, toSun.xyz), 0.0);
    near *= near * near;
    near *= near;
    return sunColor.rgb * (0.3 * near * near);
}

// How much of the sky and of the sun's glow is lost in thick fog and under water.
float Murk() { return clamp(air.w * 20.0 - 0.1, 0.0, 1.0); }

// What the air adds to the light from a place; w: how much of that light it lets through.
vec4 Air(vec3 place) {
    float distance = length(place);
    float clear = max(1.0 - distance * air.w * 0.25, 0.0); // nearly the natural curve
    clear *= clear;
    clear *= clear;
    vec3 level = normalize(vec3(place.x, 0.02 * distance + 1e-4, place.z));
    return vec4(min(air.rgb + SunGlow(level) * (1.0 - Murk()), 1.5) * (1.0 - clear), clear);
}
