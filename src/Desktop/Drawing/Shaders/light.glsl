// Sun, shadows, light from everywhere, lamps and haze.
// A driver that draws on the processor walks through both sides of every "if", and once through every loop. What only
// some levels, meshes or marks need is therefore left out by #ifdef.
uniform sampler2DShadow uShadow;
uniform sampler2D uHeightPicture;
uniform sampler2D uNoise;

// Previews stand in light of their own, without cast shadows, dark corners and haze.
#ifdef PREVIEW
float shadow(vec3 p, vec3 n) { return 1.0; }
float openness(vec3 p, vec3 n) { return 1.0; }
#else
float shadow(vec3 p, vec3 n) {
    vec3 c = (uOnShadow * vec4(p + n * (0.06 - 0.05 * max(dot(n, uSun.xyz), 0.0)), 1)).xyz;
    float lit = textureLod(uShadow, c, 0.0);
#ifdef FINE
    vec3 a = vec3(1.3, 0.6, 0) * uPicture.z, b = vec3(0.6, -1.3, 0) * uPicture.z;
    lit = lit * 2.0 + textureLod(uShadow, c - a, 0.0) + textureLod(uShadow, c + b, 0.0);
    lit = (lit + textureLod(uShadow, c + a, 0.0) + textureLod(uShadow, c - b, 0.0)) / 6.0;
#endif
    return lit;
}

// How much of the sky a point sees: darker where walls and things beside it rise higher.
float openness(vec3 p, vec3 n) {
    vec2 h = textureLod(uHeightPicture, (p.xz + n.xz * 0.35 - uHeights.xy) * uHeights.z, 0.0).rg * 4.0;
    h = clamp((h - p.y) * vec2(0.9, 0.6), 0.0, 1.0);
    return (1.0 - 0.62 * h.x) * (1.0 - 0.45 * h.y);
}
#endif

vec3 hazeColour(vec3 direction) {
    float s = max(dot(direction, uSun.xyz), 0.0);
    float s2 = s * s, s4 = s2 * s2;
    return mix(uHazeAway.rgb, uHazeAtSun.rgb, s4 * 0.75 + 0.25 * s2) + uHazeAtSun.rgb * (s4 * s4 * s4 * 0.7);
}

vec3 skyColour(vec3 direction) {
    float y = max(direction.y, 0.0);
    vec3 horizon = hazeColour(normalize(vec3(direction.x, 0.02, direction.z)));
    vec3 c = mix(horizon, uMiddle.rgb, smoothstep(0.0, 0.26, y));
    return mix(c, uZenith.rgb, smoothstep(0.14, 0.70, y));
}

// One formula for all kinds of fog: the frame's numbers leave out the parts that a kind doesn't have.
float hazeStrength(vec3 direction, float distance) {
    float beyond = max(distance - uHaze.w, 0.0);
    float rise = direction.y * distance * uHaze.y;
    float thin = uHaze.x / (1.0 + rise * (0.5 + rise * 0.0833)); // the mean on the way up or down
    float thick = 1.0 - exp2(-beyond * (thin + uHaze.z * beyond));
    return min(max(thick, uHazeAway.w * beyond), uHazeAtSun.w);
}

vec3 haze(vec3 colour, vec3 direction, float distance) {
    return mix(colour, hazeColour(direction), hazeStrength(direction, distance));
}

vec3 haze(vec3 colour, vec3 p) {
    vec3 way = p - uEye.xyz;
    float d = length(way);
    return haze(colour, way / d, d);
}

// What light does to a surface: what comes from everywhere, what the sun adds where it reaches it, and what shines anyway.
struct Light {
    vec3 around, sunny, own;
};

Light light(vec3 colour, vec3 direction, vec3 n, float gloss, float glow, float rim) {
    Light l;
    float facing = dot(n, uSun.xyz);
    vec3 around = mix(uBelow.rgb, uAbove.rgb, n.y * 0.5 + 0.5) + uBounce.rgb * max(dot(n, uBounceWay.xyz), 0.0);
    float edge = 1.0 - max(-dot(n, direction), 0.0);
    edge *= edge;
    rim *= edge * edge;
    float shine = max(dot(n, normalize(uSun.xyz - direction)), 0.0), narrow = mix(12.0, 90.0, gloss);
#ifdef COARSE
    shine /= narrow - narrow * shine + shine; // nearly the same
#else
    shine = pow(shine, narrow);
#endif
    l.around = colour * around + uAbove.rgb * (gloss * edge * 0.35);
    // A ramp in place of the plain cosine: a low sun still paints the ground.
    l.sunny = facing > -0.05
        ? uSunColour.rgb * (colour * (smoothstep(0.0, 0.62, facing) * 0.92) + gloss * shine * 0.9
            + rim * 0.35 * max(dot(direction, uSun.xyz) * 0.7 + 0.5, 0.0))
        : vec3(0);
    l.own = uAbove.rgb * (rim * 0.55 * max(n.y + 0.6, 0.0)) + colour * glow * 9.0;
    return l;
}

// Only for what stands within reach of one.
vec3 lamps(vec3 p, vec3 n) {
    vec3 sum = vec3(0);
#ifdef LAMPS
    int i = 0;
    do {
        vec3 way = uLampPlace[i].xyz - p;
        float near = inversesqrt(dot(way, way));
        float a = max(1.0 - 1.0 / (near * uLampPlace[i].w), 0.0);
        sum += uLampColour[i].rgb * (a * a * (max(dot(n, way) * near, 0.0) * 0.85 + 0.15));
    } while (++i < int(uPicture.w));
#endif
    return sum;
}

vec3 shade(vec3 colour, vec3 p, vec3 direction, vec3 n, float gloss, float glow, float rim, float occlusion) {
    Light l = light(colour, direction, n, gloss, glow, rim);
    return l.around * mix(1.0, openness(p, n), occlusion) + l.sunny * shadow(p, n) + l.own + colour * lamps(p, n);
}

// Uneven paint, and dirt near the ground.
vec3 paint(vec3 p, vec3 n, float distance) {
    vec3 a = abs(n);
    vec2 at = a.y > 0.6 ? p.xz : (a.x > a.z ? p.zy : p.xy);
#ifdef COARSE
    // Finding the right size of the noise costs as much as all the rest; what would flicker far away fades instead.
    vec2 noise = textureLod(uNoise, at * 0.11, 0.0).rb;
    noise.y = mix(0.5, noise.y, clamp(1.4 - distance * 0.1, 0.0, 1.0));
#else
    vec2 noise = vec2(texture(uNoise, at * 0.11).r, texture(uNoise, at * 0.9).g);
#endif
    float dirt = clamp(0.4 - p.y * 0.7 + noise.x * 1.2, 0.0, 1.0) * (0.75 - a.y * 0.5625);
    return (0.72 + 0.42 * noise.x + 0.22 * (noise.y - 0.5)) * mix(vec3(1), vec3(0.55, 0.47, 0.42), dirt);
}
