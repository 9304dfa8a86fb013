// How far away the solid things behind a transparent one are.
#define HAS_DEPTH
uniform highp sampler2D sceneDepth;

bool IsFlat() { return toClip[3][3] > 0.5; } // without perspective

float ForwardDistance(float depth) {
    float near = pixels.z, far = pixels.w;
    return IsFlat() ? near + depth * (far - near) : near * far / (far - depth * (far - near));
}

// The distances of what was drawn at this pixel before (or some pixels beside it), and of what is being drawn.
float SceneDistance(vec2 beside) {
    ivec2 at = clamp(ivec2(gl_FragCoord.xy + beside), ivec2(0), ivec2(pixels.xy) - 1);
    return ForwardDistance(texelFetch(sceneDepth, at, 0).r);
}
float SceneDistance() { return SceneDistance(vec2(0.0)); }
float OwnDistance() { return ForwardDistance(gl_FragCoord.z); }
