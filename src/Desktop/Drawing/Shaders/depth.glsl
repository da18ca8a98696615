// Only how far things are from the sun.
#include frame
#ifdef VERTEX
#include mesh
void main() { gl_Position = uLight * vec4(corner().position, 1); }
#else
void main() {}
#endif
