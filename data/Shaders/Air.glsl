// The sky, and how it lies over what is far away.
vec3 SkyColor(vec3 direction) {
    float height = sqrt(max(direction.y, 0.0));
    return mix(mix(sky[0], sky[1], min(height * 2.0, 1.0)), sky[2], max(height * 2.0 - 1.0, 0.0)).rgb;
}

// The light that the air scatters towards the viewer around the sun.
vec3 SunGlow(vec3 direction) {
    float near = max(dot(direction, toSun.xyz), 0.0);
    near *= near * near;
    near *= near;
    return sunColor.rgb * (0.3 * near * near);
}

vec3 InAir(vec3 color, vec3 place) {
    float distance = length(place);
    float clear = exp(-distance * air.w);
    vec3 flat_ = normalize(vec3(place.x, 0.02 * distance, place.z) + vec3(0.0, 1e-4, 0.0));
    return mix(min(air.rgb + SunGlow(flat_), 1.5), color, clear);
}
