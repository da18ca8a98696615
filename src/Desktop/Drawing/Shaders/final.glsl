// Light becomes colours: glow, rays, exposure, vignette, film curve, slightly blue shadows.
#include full
#ifdef FRAGMENT
#include film
in vec2 uv;
out vec4 picture;
uniform sampler2D uFrom, uGlow, uWideGlow, uRays;
uniform vec4 uStrength; // glow, rays, exposure, vignette
void main() {
    vec4 seen = texelFetch(uFrom, ivec2(gl_FragCoord.xy), 0);
    vec3 c = seen.rgb;
#ifdef GLOW
    c += (texture(uGlow, uv).rgb * 0.6 + texture(uWideGlow, uv).rgb) * uStrength.x;
    // People keep their colours, as in the haze: teal would turn grey.
    float share = mix(1.0, 0.15, clamp(seen.a - 1.0, 0.0, 1.0));
    c += texture(uRays, uv).rgb * vec3(1.0, 0.72, 0.45) * (uStrength.y * share);
#endif
    vec2 q = uv - 0.5;
    c = film(c * (uStrength.z * (1.0 - dot(q, q) * uStrength.w)));
    float l = dot(c, vec3(0.3, 0.59, 0.11));
    c = mix(vec3(l), c, 1.14);
    c = mix(c, c * c * (3.0 - 2.0 * c), 0.28);
    c += vec3(-0.012, 0.002, 0.022) * (1.0 - l) * (1.0 - l);
    picture = vec4(c, dot(c, vec3(0.299, 0.587, 0.114))); // the edge filter reads the brightness
}
#endif
