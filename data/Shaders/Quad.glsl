// The corners of quads, already where they belong.
layout(location = 0) in vec3 quadPosition;
layout(location = 1) in vec2 quadUv;
layout(location = 2) in vec4 quadColor;
