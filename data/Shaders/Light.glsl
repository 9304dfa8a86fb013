// How light falls on solid things. Models compute most of it once for each corner of a side, and only shadows and lamps
// for each pixel.

// The light that comes from all sides. Sunlit ground throws most of it back at sides that face away from the sun, so that
// their edges can be seen.
vec3 SkyLight(vec3 normal) {
    float away = max(0.3 - dot(normal, toSun.xyz), 0.0);
    return mix(groundlight.rgb, skylight.rgb, normal.y * 0.5 + 0.5) + skylight.rgb * (away * 0.9);
}

// The sun's light, without shadows.
vec3 SunLight(vec3 normal) { return sunColor.rgb * max(dot(normal, toSun.xyz), 0.0); }

vec3 LampLight(vec3 place, vec3 normal) {
    vec3 light = vec3(0.0);
    for (int i = 0; i < int(lampCount.x); i++) {
        vec3 way = lamps[i * 2].xyz - place;
        float distance = length(way), near = distance * lamps[i * 2].w;
        // A single division, as this runs for each pixel of the ground around a lamp.
        float facing = 0.4 * distance + 0.6 * max(dot(normal, way), 0.0);
        light += lamps[i * 2 + 1].rgb * (facing / (distance * (1.0 + near * near * near)));
    }
    return light;
}
