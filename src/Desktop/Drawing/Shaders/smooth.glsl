// Softens stair steps along edges.
#include full
#ifdef FRAGMENT
in vec2 uv;
out vec4 picture;
uniform sampler2D uFrom;
uniform vec2 uPixel;

float bright(int x, int y) { return texelFetch(uFrom, ivec2(gl_FragCoord.xy) + ivec2(x, y), 0).a; }

void main() {
    vec4 m = texelFetch(uFrom, ivec2(gl_FragCoord.xy), 0);
    float nw = bright(-1, -1), ne = bright(1, -1), sw = bright(-1, 1), se = bright(1, 1);
    float low = min(m.a, min(min(nw, ne), min(sw, se))), high = max(m.a, max(max(nw, ne), max(sw, se)));
    vec2 d = vec2(-((nw + ne) - (sw + se)), (nw + sw) - (ne + se));
    float flatness = max((nw + ne + sw + se) * 0.03, 0.0078);
    d = clamp(d / (min(abs(d.x), abs(d.y)) + flatness), -8.0, 8.0) * uPixel;
    vec4 a = 0.5 * (textureLod(uFrom, uv + d * (1.0 / 3.0 - 0.5), 0.0) + textureLod(uFrom, uv + d * (2.0 / 3.0 - 0.5), 0.0));
#ifdef FINE
    vec4 b = a * 0.5 + 0.25 * (textureLod(uFrom, uv - d * 0.5, 0.0) + textureLod(uFrom, uv + d * 0.5, 0.0));
    a = b.a < low || b.a > high ? a : b;
#endif
    picture = vec4(high - low < max(0.04, high * 0.12) ? m.rgb : a.rgb, 1);
}
#endif
