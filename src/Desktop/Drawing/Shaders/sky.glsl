#include frame
#include full
#ifdef FRAGMENT
#include light
in vec2 uv;
out vec4 picture;
uniform mat4 uBack; // from the picture to the world
void main() {
    vec4 q = uBack * vec4(uv * 2.0 - 1.0, 1, 1);
    vec3 d = normalize(q.xyz / q.w - uEye.xyz);
    float s = max(dot(d, uSun.xyz), 0.0);
    float s2 = s * s, s8 = s2 * s2 * s2 * s2;
    vec3 c = skyColour(d) + uHazeAtSun.rgb * (s8 * 0.35 + pow(s, 80.0) * 1.2);
    c += vec3(1.0, 0.75, 0.42) * 14.0 * smoothstep(0.99915, 0.9994, s);
    if (d.y > 0.01) { // bands of cloud on a flat layer
        vec2 p = d.xz / (d.y + 0.09);
        float drift = uEye.w * 0.002;
        float n = texture(uNoise, p * vec2(0.035, 0.075) + drift).r * 0.62
            + texture(uNoise, p * vec2(0.11, 0.21) - drift).r * 0.38;
        float cloud = smoothstep(0.50, 0.62, n) * smoothstep(0.01, 0.10, d.y) * smoothstep(0.95, 0.2, d.y);
        float lit = smoothstep(0.70, 0.52, n) * (0.45 + 0.55 * s);
        c = mix(c, mix(vec3(0.32, 0.25, 0.36), mix(vec3(0.95, 0.52, 0.38), vec3(1.9, 1.05, 0.5), s2 * s2), lit), cloud * 0.85);
    }
    picture = vec4(c, 0); // 0 marks the sky for the sun's rays
}
#endif
