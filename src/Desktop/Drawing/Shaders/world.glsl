// Walls, ground, things and people. Without a graphics card light is reckoned at the corners: each point only asks for
// shadow, openness, paint and haze.
#include frame
#include light
#ifdef FIGURE
const float rim = 1.25, occlusion = 0.6;
#else
const float rim = 0.12, occlusion = 1.0;
#endif
#ifdef VERTEX
#include mesh
out vec3 vPosition, vNormal;
#ifdef COARSE
out vec3 vAround, vSunny;
#ifdef LAMPS
out vec3 vColour;
#endif
#else
out vec4 vColour;
out float vGloss;
#endif
void main() {
    Corner c = corner();
    vec4 colour = vec4(aColour.rgb * aColour.rgb * c.extra.rgb, aColour.a + fract(c.extra.w));
    vPosition = c.position;
#ifdef COARSE
    vNormal = normalize(c.normal);
    Light l = light(colour.rgb, normalize(c.position - uEye.xyz), vNormal, aNormal.w, colour.a, rim);
#ifdef FIGURE
    l.around *= 1.5; // no glow lies over their shady side here: it would be black
#endif
    vAround = l.around + l.own;
    vSunny = l.sunny;
#ifdef LAMPS
    vColour = colour.rgb;
#endif
#else
    vNormal = c.normal;
    vColour = colour;
    vGloss = aNormal.w;
#endif
    gl_Position = uLookAndLens * vec4(c.position, 1);
}
#else
in vec3 vPosition, vNormal;
#ifdef COARSE
in vec3 vAround, vSunny;
#ifdef LAMPS
in vec3 vColour;
#endif
#else
in vec4 vColour;
in float vGloss;
#endif
out vec4 picture;
#include film
void main() {
    vec3 way = vPosition - uEye.xyz;
    float distance = length(way);
    way /= distance;
#ifdef COARSE
    vec3 c = vAround * mix(1.0, openness(vPosition, vNormal), occlusion) + vSunny * shadow(vPosition, vNormal);
#ifdef LAMPS
    c += vColour * lamps(vPosition, vNormal);
#endif
#ifndef FIGURE
    c *= paint(vPosition, vNormal, distance);
#endif
#else
    vec3 n = normalize(vNormal);
    vec3 colour = vColour.rgb;
#if !defined(FIGURE) && !defined(PREVIEW)
    colour *= paint(vPosition, n, distance);
#endif
    vec3 c = shade(colour, vPosition, way, n, vGloss, vColour.a, rim, occlusion);
#endif
#ifdef FIGURE
    c = mix(c, haze(c, way, distance), 0.55); // people keep their colours, or far enemies drown in the haze
#else
    c = haze(c, way, distance);
#endif
#ifdef PREVIEW // no later pass does it
    c = film(c);
    picture = vec4(c, 1);
#elif defined(FIGURE)
    picture = vec4(c, 2); // the sun's rays know people by it
#else
    picture = vec4(c, 1);
#endif
}
#endif
