// The engine puts this behind shaders that draw transparent things without a depth test. Their main function is named
// "ShadeVisible" then, and is only called where nothing is in front.
#undef main
#ifndef HAS_DEPTH
uniform highp sampler2D sceneDepth;
#endif

void main() {
    if (texelFetch(sceneDepth, ivec2(gl_FragCoord.xy), 0).r < gl_FragCoord.z) discard;
    ShadeVisible();
}
