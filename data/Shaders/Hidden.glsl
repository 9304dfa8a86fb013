// Include this after the shader of a transparent thing that is drawn without a depth test. Calls its function
// "ShadeVisible" only where nothing is in front.
#undef main
#ifndef HAS_DEPTH
uniform highp sampler2D sceneDepth;
#endif

void main() {
    if (texelFetch(sceneDepth, ivec2(gl_FragCoord.xy), 0).r < gl_FragCoord.z) discard;
    ShadeVisible();
}
