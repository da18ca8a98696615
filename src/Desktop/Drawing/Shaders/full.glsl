// One triangle over the whole picture.
#ifdef VERTEX
out vec2 uv;
void main() {
    vec2 p = vec2((gl_VertexID << 1) & 2, gl_VertexID & 2);
    uv = p;
    gl_Position = vec4(p * 2.0 - 1.0, 1.0, 1);
}
#endif
