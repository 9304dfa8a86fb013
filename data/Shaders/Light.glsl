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

// How many lamps the pixels around a corner have to try: all, or none if each lamp is too far away. Large pieces like the
// ground are lit by lamps at one end only.
float LampsNear(vec3 place) {
    const float end = 5.0;   // times a lamp's reach, as LampEnd in WorldPainter.cpp
    const float side = 10.0; // metres; a lamp may shine into the middle of a triangle whose corners are farther away
    for (int i = 0; i < int(lampCount.x); i++)
        if ((distance(lamps[i * 2].xyz, place) - side) * lamps[i * 2].w < end) return lampCount.x;
    return 0.0;
}

vec3 LampLight(vec3 place, vec3 normal, int count) {
    vec3 light = vec3(0.0);
    for (int i = 0; i < count; i++) {
        vec3 way = lamps[i * 2].xyz - place;
        float distance = length(way), near = distance * lamps[i * 2].w;
        // A single division, as this runs for each pixel of the ground around a lamp.
        float facing = 0.4 * distance + 0.6 * max(dot(normal, way), 0.0);
        light += lamps[i * 2 + 1].rgb * (facing / (distance * (1.0 + near * near * near)));
    }
    return light;
}
