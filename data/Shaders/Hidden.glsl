// Comes after the shader of something see-through that is drawn without a test of depths, and calls it "ShadeVisible".
#undef main
#ifndef HAS_DEPTH
uniform highp sampler2D sceneDepth;
#endif

void main() {
    if (texelFetch(sceneDepth, ivec2(gl_FragCoord.xy), 0).r < gl_FragCoord.z) discard;
    ShadeVisible();
}
