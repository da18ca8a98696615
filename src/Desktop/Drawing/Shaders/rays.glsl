// Smears the sky away from the sun. The start of each smear differs by pixel, or steps would show.
#include full
#ifdef FRAGMENT
in vec2 uv;
out vec4 picture;
uniform sampler2D uFrom;
uniform vec2 uSunAt;
void main() {
    vec2 step = (uSunAt - uv) / 24.0 * 0.9;
    vec2 p = uv + step * fract(52.9829 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584))));
    vec3 c = vec3(0);
    float weight = 1.0;
    for (int i = 0; i < 24; i++) {
        c += texture(uFrom, p).rgb * weight;
        weight *= 0.95;
        p += step;
    }
    picture = vec4(c / 24.0, 1);
}
#endif
