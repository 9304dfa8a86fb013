// Pictures on screens.
#include "Frame.glsl"

uniform sampler2D _MainTex;

#include "OnScreen.glsl"

#ifdef VERTEX
void main() { PlaceQuad(); }
#else
// The edges of a panel are stretched or squeezed in one direction only. The device would take the smaller copy of the
// picture that fits the squeezed direction, and blur the rim along the other one; four samples keep both sharp.
vec4 Seen() {
    vec2 size = vec2(textureSize(_MainTex, 0)), right = dFdx(uv), up = dFdy(uv);
    float across = length(right * size), along = length(up * size); // texels per pixel
    float most = max(across, along), least = min(across, along);
    vec4 seen = texture(_MainTex, uv);
    if (most < 1.0 || most < 1.5 * least) return seen;
    float level = log2(max(least, most / 4.0));
    vec2 way = (across > along ? right : up) / 8.0;
    return (textureLod(_MainTex, uv - 3.0 * way, level) + textureLod(_MainTex, uv - way, level) +
            textureLod(_MainTex, uv + way, level) + textureLod(_MainTex, uv + 3.0 * way, level)) / 4.0;
}

void main() { pixel = InHaze(Seen() * color); }
#endif
