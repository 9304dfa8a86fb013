// How far away the solid things behind a see-through one are.
#define HAS_DEPTH
uniform highp sampler2D sceneDepth;

bool IsFlat() { return toClip[3][3] > 0.5; } // without perspective

float ForwardDistance(float depth) {
    float near = pixels.z, far = pixels.w;
    return IsFlat() ? near + depth * (far - near) : near * far / (far - depth * (far - near));
}

// Of what was drawn there before, and of what is being drawn.
float SceneDistance() { return ForwardDistance(texelFetch(sceneDepth, ivec2(gl_FragCoord.xy), 0).r); }
float OwnDistance() { return ForwardDistance(gl_FragCoord.z); }
