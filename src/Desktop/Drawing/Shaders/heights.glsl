// How high things rise, seen from above: 0 to 4 metres.
#include frame
#ifdef VERTEX
#include mesh
out float vHeight;
void main() {
    Corner c = corner();
    vHeight = c.position.y;
    gl_Position = uLight * vec4(c.position, 1);
}
#else
in float vHeight;
out vec4 picture;
void main() { picture = vec4(clamp(vHeight / 4.0, 0.0, 1.0)); }
#endif
