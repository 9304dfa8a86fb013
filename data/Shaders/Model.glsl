// Models: the colors of their points in the light of sun, sky and lamps. Recipes store in uv.x how much a point glows,
// and in uv.y how far the wind moves it.
#keywords SHAPE LAMPS TEXTURED OUTFIT
#include "Frame.glsl"
#include "Shadow.glsl"

uniform vec4 _BaseColor; // 1 1 1 1
uniform sampler2D _BaseMap; // with TEXTURED, when the mesh has places in it instead of shine and sway

// With OUTFIT, the colors of clothes and bodies: red in the model is the first, green the second, blue the third, magenta
// the skin, and gray stays as it is.
uniform vec3 _PrimaryColor; // 1 1 1
uniform vec3 _SecondColor; // 1 1 1
uniform vec3 _ThirdColor; // 1 1 1
uniform vec3 _SkinColor; // 1 1 1

// The middle and half the size of a person in the world; 0 for everything else.
uniform vec3 _ToonCenter;
uniform vec3 _ToonExtents;

#ifdef VERTEX
#include "Mesh.glsl"
#include "Air.glsl"
#include "Light.glsl"
out vec4 shaded; // light from all sides
out vec3 sunlit; // what the sun adds
out vec4 hazy;   // what the air adds; w: how much it leaves
out vec2 uv;
#ifdef LAMPS
out vec3 place;
out vec3 normal;
out vec3 color;
out float lampsNear;
#else
vec3 place, normal, color;
#endif

vec3 Paint(vec3 key) {
#ifdef OUTFIT
    float gray = min(key.r, min(key.g, key.b));
    key -= gray;
    float skin = min(key.r, key.b);
    return gray + skin * _SkinColor + (key.r - skin) * _PrimaryColor + key.g * _SecondColor + (key.b - skin) * _ThirdColor;
#else
    return key;
#endif
}

void main() {
    mat4x3 pose = MeshPose();
    place = MeshPlace(pose);
#if defined(SWAYING) && !defined(TEXTURED)
    place += Wind(place, meshUv.y);
#endif
    gl_Position = toClip * vec4(place, 1.0);
#ifndef SHAPE
    normal = MeshNormal(pose);
    // People are lit a little like one round shape, so that folds and fingers don't make them look dirty.
    if (_ToonExtents.y > 0.0) normal = normalize(normal + 0.5 * (place + viewer.xyz - _ToonCenter) / _ToonExtents);
    color = ToLinear(Paint(meshColor.rgb) * _BaseColor.rgb);
    hazy = Air(place);
    color *= hazy.w;
    shaded = vec4(color * SkyLight(normal), meshColor.a * _BaseColor.a);
    sunlit = color * SunLight(normal);
#ifdef SWAYING
    shaded.rgb += color * SunLight(-normal) * min(meshUv.y * 4.0, 0.4); // leaves and cloth let some of it through
#endif
#ifndef TEXTURED
    float shine = min(meshUv.x, 1.0);
    shaded.rgb = mix(shaded.rgb, color * 1.6, shine) + hazy.rgb;
    sunlit *= 1.0 - shine;
    color *= 1.0 - shine;
#endif
    uv = meshUv;
    PlaceInShadow(place, normal);
#ifdef LAMPS
    lampsNear = LampsNear(place);
#endif
#endif
}

#elif defined(SHAPE)
out vec4 pixel;
void main() { pixel = vec4(1.0); }

#else
#include "Light.glsl"
in vec4 shaded;
in vec3 sunlit;
in vec4 hazy;
in vec2 uv;
#ifdef LAMPS
in vec3 place;
in vec3 normal;
in vec3 color;
in float lampsNear;
#endif
out vec4 pixel;

void main() {
    vec4 seen = shaded;
    seen.rgb += sunlit * SunShare();
#ifdef LAMPS
    seen.rgb += color * LampLight(place, normalize(normal), lampsNear > 0.0 ? int(lampCount.x) : 0);
#endif
#ifdef TEXTURED
    vec4 texel = texture(_BaseMap, uv);
    seen *= vec4(ToLinear(texel.rgb), texel.a);
    seen.rgb += hazy.rgb;
#endif
    pixel = vec4(ToScreen(seen.rgb), seen.a);
}
#endif
