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

vec3 turned(vec4 turn, vec3 v) {
    return v + 2.0 * cross(turn.xyz, cross(turn.xyz, v) + turn.w * v);
}

Corner corner() {
    int row = (uFirst + gl_InstanceID) * 4;
    mat4x3 place = matrixAt(row);
    Corner c;
    c.extra = texelFetch(uRows, row + 3);
#ifdef SKIN
    int a = int(c.extra.w) + int(aBones.x) * 2, b = int(c.extra.w) + int(aBones.y) * 2;
    vec4 turn = texelFetch(uRows, a), other = texelFetch(uRows, b);
    float share = dot(turn, other) < 0.0 ? -aWeights.y : aWeights.y; // the shorter way round
    turn = turn * aWeights.x + other * share;
    vec4 way = texelFetch(uRows, a + 1) * aWeights.x + texelFetch(uRows, b + 1) * share;
    float size = inversesqrt(dot(turn, turn));
    turn *= size;
    way *= size;
    vec3 moved = 2.0 * (turn.w * way.xyz - way.w * turn.xyz + cross(turn.xyz, way.xyz));
    c.position = place * vec4(turned(turn, aPosition) + moved, 1);
    c.normal = turned(turn, aNormal.xyz);
    c.smoothNormal = turned(turn, aSmooth.xyz);
#else
    c.position = place * vec4(aPosition, 1);
    mat3 m = mat3(place); // its cofactors: right for uneven scales too
    c.normal = mat3(cross(m[1], m[2]), cross(m[2], m[0]), cross(m[0], m[1])) * aNormal.xyz;
    c.smoothNormal = m * aSmooth.xyz;
#endif
    return c;
}
