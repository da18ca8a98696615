#include full
#ifdef FRAGMENT
in vec2 uv;
out vec4 picture;
uniform sampler2D uFrom;
uniform vec2 uPixel;
void main() {
    vec3 c = texture(uFrom, uv).rgb * 0.227;
    c += (texture(uFrom, uv + uPixel * 1.385).rgb + texture(uFrom, uv - uPixel * 1.385).rgb) * 0.316;
    c += (texture(uFrom, uv + uPixel * 3.231).rgb + texture(uFrom, uv - uPixel * 3.231).rgb) * 0.0703;
    picture = vec4(c, 1);
}
#endif
