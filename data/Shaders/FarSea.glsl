// The sea beyond its surface, as far as the horizon.
#include "Frame.glsl"

#ifdef VERTEX
#include "Tent.glsl"
void main() { PlaceTentCorner(); }

#else
#include "Air.glsl"
#include "Sea.glsl"
in vec3 direction;
out vec4 pixel;

void main() {
    vec3 way = normalize(direction);
    float distance = (viewer.y - sea.w) / max(-way.y, 1e-4), mirror;
    vec4 air = Air(way * distance);
    vec3 color = SeaColor(sea.rgb, way, Ripples(way.xz * distance + viewer.xz, distance), mirror);
    pixel = vec4(ToScreen(color * air.w + air.rgb), 1.0);
}
#endif
