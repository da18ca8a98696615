// The drawn edge of people: the same body from inside, a little larger.
#include frame
#ifdef VERTEX
#include mesh
#include light
out vec3 vColour;
void main() {
    Corner c = corner();
    vec4 at = uLookAndLens * vec4(c.position, 1);
    vec2 way = (uLookAndLens * vec4(normalize(c.smoothNormal), 0)).xy;
    way /= max(length(way), 1e-4);
    float own = fract(c.extra.w) * 16.0;
    float width = (own > 0.0 ? own : clamp(9.0 / at.w, 0.8, 1.9)) * uPicture.y / 720.0;
    at.xy += way * width * 2.0 / uPicture.xy * at.w;
    at.z += 0.0006 * at.w;
    vColour = mix(c.extra.rgb, haze(c.extra.rgb, c.position), 0.55);
    gl_Position = at;
}
#else
in vec3 vColour;
out vec4 picture;
void main() { picture = vec4(vColour, 2); }
#endif
