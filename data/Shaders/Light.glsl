// How light falls on solid things.
uniform highp sampler2DShadow shadowMap;

float InMap(int map, vec3 place) {
    vec4 at = toShadow[map] * vec4(place, 1.0);
#ifdef SOFT_SHADOWS
    vec2 texel = vec2(shadow.z / shadow.w, shadow.z) * 0.75;
    return 0.25 * (texture(shadowMap, at.xyz + vec3(-texel.x, -texel.y * 0.4, 0.0)) +
                   texture(shadowMap, at.xyz + vec3(texel.x * 0.4, -texel.y, 0.0)) +
                   texture(shadowMap, at.xyz + vec3(texel.x, texel.y * 0.4, 0.0)) +
                   texture(shadowMap, at.xyz + vec3(-texel.x * 0.4, texel.y, 0.0)));
#else
    return texture(shadowMap, at.xyz);
#endif
}

// How much of the sun reaches a place.
float Sunlight(vec3 place, vec3 normal) {
    float distance = length(place);
    if (toSun.w == 0.0 || distance > shadow.y) return 1.0;
    int map = shadow.w > 1.5 && distance > shadow.x ? 1 : 0;
    float lit = InMap(map, place + normal * (map == 0 ? 0.02 : 0.08));
    return mix(lit, 1.0, smoothstep(0.85, 1.0, distance / shadow.y));
}

vec3 LightAt(vec3 place, vec3 normal) {
    vec3 light = mix(groundlight.rgb, skylight.rgb, normal.y * 0.5 + 0.5);
    float facing = dot(normal, toSun.xyz);
    if (facing > 0.0) light += sunColor.rgb * (facing * Sunlight(place, normal));
    for (int i = 0; i < int(lampCount.x); i++) {
        vec3 way = lamps[i * 2].xyz - place;
        float distance = length(way), near = distance * lamps[i * 2].w;
        light += lamps[i * 2 + 1].rgb * ((0.4 + 0.6 * max(dot(normal, way) / distance, 0.0)) / (1.0 + near * near * near));
    }
    return light;
}
