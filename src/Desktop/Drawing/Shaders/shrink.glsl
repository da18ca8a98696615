// A quarter of the picture: its bright parts for the glow, or the sky alone for the rays.
#include full
#ifdef FRAGMENT
in vec2 uv;
out vec4 picture;
uniform sampler2D uFrom;
uniform vec2 uPixel;
uniform float uBright; // below this nothing glows; −1 = sky only
void main() {
    vec3 c = min(texture(uFrom, uv + uPixel * vec2(-1, -1)).rgb, vec3(9))
        + min(texture(uFrom, uv + uPixel * vec2(1, -1)).rgb, vec3(9))
        + min(texture(uFrom, uv + uPixel * vec2(-1, 1)).rgb, vec3(9))
        + min(texture(uFrom, uv + uPixel).rgb, vec3(9));
    c *= 0.25;
    if (uBright < 0.0) {
        picture = vec4(min(c, vec3(2.5)) * max(0.0, 1.0 - texture(uFrom, uv).a), 1);
        return;
    }
    float l = max(c.r, max(c.g, c.b));
    picture = vec4(c * clamp((l - uBright) / max(l, 1e-3), 0.0, 1.0), 1);
}
#endif
