// How far away the solid things behind a see-through one are.
uniform highp sampler2D sceneDepth;

// Forward distance of what was drawn there before.
float SceneDistance() {
    float depth = texelFetch(sceneDepth, ivec2(gl_FragCoord.xy), 0).r;
    return pixels.z * pixels.w / (pixels.w - depth * (pixels.w - pixels.z));
}

// The same of what is being drawn.
float OwnDistance() { return 1.0 / gl_FragCoord.w; }
