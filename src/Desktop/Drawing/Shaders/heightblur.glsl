// The mean height around a point, near (red) and further away (green); one direction at a time.
#include full
#ifdef FRAGMENT
in vec2 uv;
out vec4 picture;
uniform sampler2D uFrom;
uniform vec4 uPixel; // steps for red, for green
void main() {
    vec2 sum = vec2(0);
    float total = 0.0;
    for (int i = -4; i <= 4; i++) {
        float w = 1.0 - abs(float(i)) / 5.5;
        sum += vec2(texture(uFrom, uv + uPixel.xy * float(i)).r, texture(uFrom, uv + uPixel.zw * float(i)).g) * w;
        total += w;
    }
    picture = vec4(sum / total, 0, 1);
}
#endif
