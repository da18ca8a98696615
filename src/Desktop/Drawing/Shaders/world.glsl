#include frame
#ifdef VERTEX
#include mesh
out vec3 vPosition;
out vec3 vNormal;
out vec4 vColour;
out float vGloss;
void main() {
    Corner c = corner();
    vPosition = c.position;
    vNormal = c.normal;
    vColour = vec4(aColour.rgb * aColour.rgb * c.extra.rgb, aColour.a + fract(c.extra.w));
    vGloss = aNormal.w;
    gl_Position = uLookAndLens * vec4(c.position, 1);
}
#else
#include light
in vec3 vPosition;
in vec3 vNormal;
in vec4 vColour;
in float vGloss;
out vec4 picture;
void main() {
    vec3 n = normalize(vNormal);
    vec3 colour = vColour.rgb;
#ifdef FIGURE
    vec3 c = shade(colour, vPosition, n, vGloss, vColour.a, 1.25, 0.6);
    c = mix(c, haze(c, vPosition), 0.55); // people keep their colours, or far enemies drown in the haze
#else
    if (uOptions.w > 0.5) { // uneven paint, and dirt near the ground
        vec3 a = abs(n);
        vec2 at = a.y > 0.6 ? vPosition.xz : (a.x > a.z ? vPosition.zy : vPosition.xy);
        vec2 noise = vec2(texture(uNoise, at * 0.11).r, texture(uNoise, at * 0.9).g);
        colour *= 0.72 + 0.42 * noise.x + 0.22 * (noise.y - 0.5);
        float dirt = clamp(0.4 - vPosition.y * 0.7 + noise.x * 1.2, 0.0, 1.0) * (1.0 - a.y * 0.75);
        colour = mix(colour, colour * vec3(0.55, 0.47, 0.42), dirt * 0.75);
    }
    vec3 c = haze(shade(colour, vPosition, n, vGloss, vColour.a, 0.12, 1.0), vPosition);
#endif
    if (uHeights.w > 0.5) { // previews: no later pass does it
        c = clamp((c * (2.51 * c + 0.03)) / (c * (2.43 * c + 0.59) + 0.14), 0.0, 1.0);
        c = pow(c, vec3(1.0 / 2.2));
    }
    picture = vec4(c, 1);
}
#endif
