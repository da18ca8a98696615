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
    vec3 way = vPosition - uEye.xyz;
    float distance = length(way);
    way /= distance;
#ifdef FIGURE
    vec3 c = shade(colour, vPosition, way, n, vGloss, vColour.a, 1.25, 0.6);
    c = mix(c, haze(c, way, distance), 0.55); // people keep their colours, or far enemies drown in the haze
#else
#ifndef PREVIEW
    { // uneven paint, and dirt near the ground
        vec3 a = abs(n);
        vec2 at = a.y > 0.6 ? vPosition.xz : (a.x > a.z ? vPosition.zy : vPosition.xy);
#ifdef FINE
        vec2 noise = vec2(texture(uNoise, at * 0.11).r, texture(uNoise, at * 0.9).g);
#else // finding the right size of the noise costs as much as all the rest; what would flicker far away fades instead
        vec2 noise = vec2(textureLod(uNoise, at * 0.11, 0.0).r, textureLod(uNoise, at * 0.9, 0.0).g);
        noise.y = mix(0.5, noise.y, clamp(1.4 - distance * 0.1, 0.0, 1.0));
#endif
        colour *= 0.72 + 0.42 * noise.x + 0.22 * (noise.y - 0.5);
        float dirt = clamp(0.4 - vPosition.y * 0.7 + noise.x * 1.2, 0.0, 1.0) * (1.0 - a.y * 0.75);
        colour = mix(colour, colour * vec3(0.55, 0.47, 0.42), dirt * 0.75);
    }
#endif
    vec3 c = haze(shade(colour, vPosition, way, n, vGloss, vColour.a, 0.12, 1.0), way, distance);
#endif
#ifdef PREVIEW // no later pass does it
    c = clamp((c * (2.51 * c + 0.03)) / (c * (2.43 * c + 0.59) + 0.14), 0.0, 1.0);
    c = pow(c, vec3(1.0 / 2.2));
#endif
    picture = vec4(c, 1);
}
#endif
