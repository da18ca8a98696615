// Flat marks. The mesh's glow byte tells the kind: stain, worn paint, bullet hole, puddle, beam.
#include frame
#ifdef VERTEX
#include mesh
out vec3 vPosition, vNormal, vColour;
out vec2 vAt;
out float vKind;
void main() {
    Corner c = corner();
    vPosition = c.position;
    vNormal = c.normal;
    vColour = c.extra.rgb;
    vAt = aPosition.xz * 2.0;
    vKind = aColour.a;
    gl_Position = uLookAndLens * vec4(c.position, 1);
}
#else
#include light
in vec3 vPosition, vNormal, vColour;
in vec2 vAt;
in float vKind;
out vec4 picture;

vec4 puddle(float r, float n, float fine) {
    float a = smoothstep(0.60, 0.50, r * 0.8 + (n - 0.5) * 0.9) * 0.92;
    vec3 view = normalize(vPosition - uEye.xyz);
    vec3 normal = normalize(vec3((fine - 0.5) * 0.05, 1.0, (n - 0.5) * 0.05));
    vec3 mirrored = reflect(view, normal);
    float strength = 0.10 + 0.90 * pow(1.0 - max(-view.y, 0.0), 4.0);
    vec3 c = mix(vec3(0.035, 0.032, 0.04), skyColour(mirrored) * 0.95, strength);
    c += uSunColour.rgb * pow(max(dot(mirrored, uSun.xyz), 0.0), 350.0) * 4.0 * shadow(vPosition, normal);
    return vec4(haze(c, vPosition) * a, a);
}

// Streaks of lit dust that drift slowly. Seen from the edge and close by it fades, or one would see a sheet.
vec4 beam() {
    vec3 way = vPosition - uEye.xyz;
    float d = length(way);
    float across = smoothstep(1.0, 0.75, abs(vAt.x)), along = (vAt.y + 1.0) * 0.5;
    float streaks = textureLod(uNoise, vec2(vAt.x * 0.11 + vPosition.x * 0.02, uEye.w * 0.002), 0.0).g;
    float a = across * smoothstep(0.02, 0.2, along) * (1.0 - along) * smoothstep(0.30, 0.75, streaks)
        * smoothstep(0.2, 3.0, vPosition.y); // enemies stand below
    a *= smoothstep(1.5, 7.0, d) * smoothstep(0.02, 0.30, abs(dot(way / d, normalize(vNormal))));
    return vec4(uSunColour.rgb * vColour * a, 0);
}

vec4 mark(float r, float n, float fine) {
    float a;
    if (vKind < 0.1) a = smoothstep(1.0, 0.2, r + n - 0.5) * 0.62;
    else if (vKind < 0.3) a = smoothstep(0.30, 0.42, n * 0.6 + fine * 0.5);
    else {
        float crack = abs(sin(atan(vAt.y, vAt.x) * 3.5 + n * 6.0));
        a = max(smoothstep(0.30, 0.24, r), smoothstep(0.10, 0.0, crack * r) * smoothstep(1.0, 0.3, r));
    }
    vec3 way = vPosition - uEye.xyz;
    float distance = length(way);
    way /= distance;
    vec3 c = shade(vColour, vPosition, way, normalize(vNormal), 0.0, 0.0, 0.0, 1.0);
    return vec4(haze(c, way, distance) * a, a);
}

void main() {
#ifdef BEAM
    picture = beam();
#else
    float r = length(vAt);
    float n = texture(uNoise, vPosition.xz * 0.31 + vPosition.xy * 0.2).r;
    float fine = texture(uNoise, vPosition.xz * 1.3 + vPosition.y).g;
#ifdef PUDDLE
    picture = puddle(r, n, fine);
#else
    picture = mark(r, n, fine);
#endif
#endif
}
#endif
