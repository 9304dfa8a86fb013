// What models are made of: the colors of their points under sun, sky and lamps. Recipes keep how much a point shines by
// itself in uv.x, and how far the wind moves it in uv.y.
#keywords BENT SWAYING SHAPE SOFT_SHADOWS TEXTURED
#include "Frame.glsl"

uniform vec4 _BaseColor; // 1 1 1 1
uniform sampler2D _BaseMap; // TEXTURED: the mesh has places in this picture instead of shine and sway

#ifdef VERTEX
#include "Mesh.glsl"
out vec3 place;
out vec3 normal;
out vec4 color;
out vec2 uv;

void main() {
    mat4x3 pose = MeshPose();
    place = MeshPlace(pose);
    uv = meshUv;
#if defined(SWAYING) && !defined(TEXTURED)
    place += Wind(place, uv.y);
#endif
    normal = MeshNormal(pose);
    color = vec4(ToLinear(meshColor.rgb * _BaseColor.rgb), meshColor.a * _BaseColor.a);
    gl_Position = toClip * vec4(place, 1.0);
}

#elif defined(SHAPE)
out vec4 pixel;
void main() { pixel = vec4(1.0); }

#else
#include "Air.glsl"
#include "Light.glsl"
in vec3 place;
in vec3 normal;
in vec4 color;
in vec2 uv;
out vec4 pixel;

void main() {
    vec3 light = LightAt(place, normalize(normal));
    vec4 surface = color;
#ifdef TEXTURED
    vec4 texel = texture(_BaseMap, uv);
    surface *= vec4(ToLinear(texel.rgb), texel.a);
    vec3 seen = surface.rgb * light;
#else
    vec3 seen = surface.rgb * mix(light, vec3(1.6), min(uv.x, 1.0));
#endif
    pixel = vec4(ToScreen(InAir(seen, place)), surface.a);
}
#endif
