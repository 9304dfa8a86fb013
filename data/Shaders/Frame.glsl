// What every shader knows about the picture being drawn. Places are relative to the viewer, colors are linear.
layout(std140) uniform Frame {
    mat4 toClip;
    vec4 viewer; // its place in the world; w: seconds of game time
    vec4 pixels; // width and height of the picture; nearest and farthest distance
    vec4 toSun;
    vec4 sunColor;
    vec4 skylight;
    vec4 groundlight;
    vec4 air;          // the color of distance; w: how dense
    vec4 sky[3];       // from the horizon up
    vec4 sea;          // the color of deep water; w: its height, or far below everything
    vec4 clouds;       // how much of the sky; where the wind has carried them
    mat4 toShadow;     // to a place in the far shadow map
    vec4 farToNear[2]; // from there into the near one: times the first, plus the second
    vec4 shadow;       // how far to look in front of surfaces, near and far; size of a texel; part of the texture of a map
    vec4 lamps[16];    // place and 1 / reach, color
    vec4 lampCount;
};

vec3 ToLinear(vec3 color) { return color * color; }

// Makes the brightest colors darker without changing their hue; only the very brightest turn white.
vec3 ToScreen(vec3 light) {
    float brightest = max(max(light.r, light.g), max(light.b, 0.7)), over = (brightest - 0.7) / 0.3;
    float held = 0.7 + 0.3 * over / (1.0 + over);
    return sqrt(mix(light * (held / brightest), vec3(held), min(over * 0.05, 0.5)));
}
