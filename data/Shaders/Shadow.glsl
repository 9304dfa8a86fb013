// The sun's shadows. There can be two shadow maps side by side; the first is finer.
#keywords SHADOWS SOFT_SHADOWS
#ifdef SHADOWS
#ifdef VERTEX
out vec3 inFarMap;

void PlaceInShadow(vec3 place, vec3 normal) {
    // In front of the surface, so that it doesn't shade itself.
    vec3 lit = place + normal * mix(shadow.x, shadow.y, clamp(length(place) * 0.03 - 0.2, 0.0, 1.0));
    inFarMap = (toShadow * vec4(lit, 1.0)).xyz;
}

#else
uniform highp sampler2DShadow shadowMap;
in vec3 inFarMap;

// How much of the sun is seen, from 0 to 1.
float SunShare() {
    vec3 far = inFarMap, at = far * farToNear[0].xyz + farToNear[1].xyz;
    vec3 off = abs(at - 0.5);
    bool isNear = max(off.x, max(off.y, off.z)) < 0.49;
    at = isNear ? at : far;
    off = abs(far - 0.5);
    float beyond = clamp((max(off.x, off.y) - 0.4) * 10.0, 0.0, 1.0);
    at.x = (at.x + (isNear ? 0.0 : 1.0 / shadow.w - 1.0)) * shadow.w;
#ifdef SOFT_SHADOWS
    // Four smoothed looks around the place, turned against the texels so that their steps don't line up.
    vec3 aside = vec3(1.3 * shadow.z * shadow.w, 0.5 * shadow.z, 0.0), across = vec3(-0.5 * shadow.z * shadow.w, 1.3 * shadow.z, 0.0);
    float lit = 0.25 * (texture(shadowMap, at + aside) + texture(shadowMap, at - aside) +
                        texture(shadowMap, at + across) + texture(shadowMap, at - across));
#else
    // One smoothed look, made hard again: the edge runs straight through the texels instead of around them.
    float lit = smoothstep(0.35, 0.65, texture(shadowMap, at));
#endif
    return max(lit, beyond);
}
#endif
#else
void PlaceInShadow(vec3 place, vec3 normal) {}
float SunShare() { return 1.0; }
#endif
