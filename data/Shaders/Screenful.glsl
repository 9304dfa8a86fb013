// A triangle that covers the whole picture.
vec2 ScreenfulCorner() { return vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0); }
