// Trails and lines of light.
#include frame
#ifdef VERTEX
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec4 aColour;
out vec4 vColour;
void main() {
    vColour = aColour;
    gl_Position = uLookAndLens * vec4(aPosition, 1);
}
#else
in vec4 vColour;
out vec4 picture;
void main() { picture = vec4(vColour.rgb * vColour.a * 6.0, 0); }
#endif
