// Corners of meshes. Every copy of a mesh has four rows of data: its place, and tint with bones and glow.
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec4 aNormal;  // and gloss
layout(location = 2) in vec4 aColour;  // and glow
layout(location = 3) in vec4 aSmooth;
layout(location = 4) in uvec4 aBones;
layout(location = 5) in vec4 aWeights;
uniform samplerBuffer uRows;
uniform int uFirst;

mat4x3 matrixAt(int row) {
    return transpose(mat3x4(texelFetch(uRows, row), texelFetch(uRows, row + 1), texelFetch(uRows, row + 2)));
}

struct Corner {
    vec3 position, normal, smoothNormal;
    vec4 extra; // tint, bones + glow
};

Corner corner() {
    int row = (uFirst + gl_InstanceID) * 4;
    mat4x3 place = matrixAt(row);
    Corner c;
    c.extra = texelFetch(uRows, row + 3);
#ifdef SKIN
    int bones = int(c.extra.w);
    mat4x3 bend = matrixAt(bones + int(aBones.x) * 3) * aWeights.x + matrixAt(bones + int(aBones.y) * 3) * aWeights.y;
    c.position = place * vec4(bend * vec4(aPosition, 1), 1);
    c.normal = mat3(bend) * aNormal.xyz;
    c.smoothNormal = mat3(bend) * aSmooth.xyz;
#else
    c.position = place * vec4(aPosition, 1);
    mat3 m = mat3(place); // its cofactors: right for uneven scales too
    c.normal = mat3(cross(m[1], m[2]), cross(m[2], m[0]), cross(m[0], m[1])) * aNormal.xyz;
    c.smoothNormal = m * aSmooth.xyz;
#endif
    return c;
}
