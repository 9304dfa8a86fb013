// Round puffs, drops and sparks; a picture for others. They fade where they touch something solid.
#keywords QUADS LIT
#include "Frame.glsl"

uniform vec4 _BaseColor; // 1 1 1 1
uniform sampler2D _BaseMap;
uniform float _Soft; // 0.5    // how much of the puff is its edge
uniform float _Fade; // 0.3    // metres in front of solid things
uniform float _Near; // 0.01   // metres from the eye up to which it can't be seen; at twice that, it is all there

#ifdef VERTEX
#include "Quad.glsl"
#include "Air.glsl"
out vec4 color;
out vec4 hazy;
out vec2 uv;

void main() {
    color = quadColor * _BaseColor;
    color.rgb = ToLinear(color.rgb);
#ifdef LIT
    color.rgb *= skylight.rgb * 0.7 + sunColor.rgb * 0.4;
#endif
    hazy = Air(quadPosition);
    color.a *= mix(1.0, hazy.w, Murk()); // clouds in the sky can't be seen from under water
    uv = quadUv;
    gl_Position = toClip * vec4(quadPosition, 1.0);
}

#else
#include "Depth.glsl"
in vec4 color;
in vec4 hazy;
in vec2 uv;
out vec4 pixel;

void main() {
    vec4 seen = texture(_BaseMap, uv);
    seen = vec4(ToLinear(seen.rgb), seen.a) * color;
    seen.a *= clamp((1.0 - length(uv * 2.0 - 1.0)) / _Soft, 0.0, 1.0);
    seen.a *= clamp((SceneDistance() - OwnDistance()) / _Fade, 0.0, 1.0);
    seen.a *= clamp(OwnDistance() / _Near - 1.0, 0.0, 1.0);
    pixel = vec4(ToScreen(seen.rgb * hazy.w + hazy.rgb), seen.a);
}
#endif
