// Pictures on screens.
#include "Frame.glsl"

uniform sampler2D _MainTex;

#include "OnScreen.glsl"

#ifdef VERTEX
void main() { PlaceQuad(); }
#else
void main() { pixel = InHaze(texture(_MainTex, uv) * color); }
#endif
