// Sun, shadows, light from everywhere, lamps and haze.
uniform sampler2DShadow uShadow;
uniform sampler2D uHeightPicture;
uniform sampler2D uNoise;

float shadow(vec3 p, vec3 n, float facing) {
    if (uOptions.x < 0.5) return 1.0;
    vec4 q = uLight * vec4(p + n * 0.05 * (1.2 - facing), 1);
    vec3 c = q.xyz * 0.5 + 0.5;
    if (any(lessThan(c, vec3(0))) || any(greaterThan(c, vec3(1)))) return 1.0;
    if (uOptions.x < 1.5) return texture(uShadow, c);
    float t = uPicture.z;
    float sum = texture(uShadow, c) * 2.0;
    sum += texture(uShadow, c + vec3(-1.3, -0.6, 0) * t) + texture(uShadow, c + vec3(0.6, -1.3, 0) * t);
    sum += texture(uShadow, c + vec3(1.3, 0.6, 0) * t) + texture(uShadow, c + vec3(-0.6, 1.3, 0) * t);
    return sum / 6.0;
}

vec3 hazeColour(vec3 direction) {
    float s = max(dot(direction, uSun.xyz), 0.0);
    float s4 = s * s * s * s;
    return mix(uHazeAway.rgb, uHazeAtSun.rgb, s4 * 0.75 + 0.25 * s * s) + uHazeAtSun.rgb * s4 * s4 * s4 * 0.7;
}

vec3 skyColour(vec3 direction) {
    float y = max(direction.y, 0.0);
    vec3 horizon = hazeColour(normalize(vec3(direction.x, 0.02, direction.z)));
    vec3 c = mix(horizon, uMiddle.rgb, smoothstep(0.0, 0.26, y));
    return mix(c, uZenith.rgb, smoothstep(0.14, 0.70, y));
}

vec3 haze(vec3 colour, vec3 p) {
    if (uOptions.y < 0.5) return colour;
    vec3 way = p - uEye.xyz;
    float d = length(way);
    float beyond = max(d - uHaze.w, 0.0);
    float f;
    if (uHazeAway.w < 0.5) { // evening haze, thinner above the roofs
        float rise = way.y * uHaze.y;
        float mean = abs(rise) > 1e-3 ? (1.0 - exp(-rise)) / rise : 1.0;
        f = min(1.0 - exp(-uHaze.x * exp(-(uEye.y - uHaze.z) * uHaze.y) * mean * beyond), 0.97);
    }
    else if (uHazeAway.w < 1.5) f = clamp(beyond / max(uHazeAtSun.w - uHaze.w, 0.01), 0.0, 1.0);
    else if (uHazeAway.w < 2.5) f = 1.0 - exp(-uHaze.x * d);
    else f = 1.0 - exp(-uHaze.x * d * uHaze.x * d);
    return mix(colour, hazeColour(way / d), f);
}

// How much of the sky a point sees: darker where walls and things beside it rise higher.
float openness(vec3 p, vec3 n) {
    if (uOptions.z < 0.5) return 1.0;
    vec2 h = texture(uHeightPicture, (p.xz + n.xz * 0.35 - uHeights.xy) * uHeights.z).rg * 4.0;
    return (1.0 - 0.62 * clamp((h.x - p.y) * 0.9, 0.0, 1.0)) * (1.0 - 0.45 * clamp((h.y - p.y) * 0.6, 0.0, 1.0));
}

vec3 shade(vec3 colour, vec3 p, vec3 n, float gloss, float glow, float rim, float occlusion) {
    vec3 sun = uSun.xyz;
    vec3 view = normalize(uEye.xyz - p);
    float facing = dot(n, sun);
    float lit = facing > -0.05 ? shadow(p, n, max(facing, 0.0)) : 0.0;
    float open = mix(1.0, openness(p, n), occlusion);
    vec3 around = mix(uBelow.rgb, uAbove.rgb, n.y * 0.5 + 0.5)
        + uBounce.rgb * max(dot(n, normalize(vec3(-sun.x, 0.15, -sun.z))), 0.0);
    // A ramp in place of the plain cosine: a low sun still paints the ground.
    vec3 c = colour * (around * open + uSunColour.rgb * (smoothstep(0.0, 0.62, facing) * 0.92 * lit));
    float edge = 1.0 - max(dot(n, view), 0.0);
    edge *= edge;
    if (rim > 0.0)
        c += rim * edge * edge * (uAbove.rgb * 0.55 * max(n.y + 0.6, 0.0)
            + uSunColour.rgb * 0.35 * lit * max(dot(-view, sun) * 0.7 + 0.5, 0.0));
    if (gloss > 0.0) {
        float shine = pow(max(dot(n, normalize(sun + view)), 0.0), mix(12.0, 90.0, gloss));
        c += uSunColour.rgb * shine * gloss * lit * 0.9 + gloss * edge * uAbove.rgb * 0.35 * open;
    }
    int lamps = int(uPicture.w);
    for (int i = 0; i < lamps; i++) {
        vec3 way = uLampPlace[i].xyz - p;
        float d = length(way);
        float a = max(1.0 - d / uLampPlace[i].w, 0.0);
        c += colour * uLampColour[i].rgb * (a * a * (max(dot(n, way / d), 0.0) * 0.85 + 0.15));
    }
    return c + colour * glow * 9.0;
}
