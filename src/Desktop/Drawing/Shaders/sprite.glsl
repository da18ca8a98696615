// Particles. Three rows each: place and size, colour, turn with kind and stretch.
#include frame
#ifdef VERTEX
uniform samplerBuffer uRows;
uniform int uFirst;
#include light
out vec2 vAt;
out vec4 vColour;
out float vHeight;
out vec3 vRight, vUp;
flat out vec4 vKind, vHaze; // kind, is large, strength of a puff; colour and strength of the haze before it
void main() {
    int row = uFirst + gl_InstanceID * 3;
    vec4 place = texelFetch(uRows, row), shape = texelFetch(uRows, row + 2);
    vColour = texelFetch(uRows, row + 1);
    vAt = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
    vec3 x = vec3(uLook[0][0], uLook[1][0], uLook[2][0]), y = vec3(uLook[0][1], uLook[1][1], uLook[2][1]);
    float s = sin(shape.x), c = cos(shape.x);
    vRight = x * c + y * s;
    vUp = y * c - x * s;
    vec3 position = place.xyz + (vRight * vAt.x * shape.z + vUp * vAt.y) * place.w;
    vHeight = position.y;
    vec3 way = place.xyz - uEye.xyz;
    float distance = length(way);
    float close = clamp((distance - 0.8) * 0.22 / max(shape.z, 0.6), 0.0, 1.0);
    vKind = vec4(shape.y, clamp(place.w - 0.8, 0.0, 1.0), vColour.a * close, 0);
    vHaze = vec4(hazeColour(way / distance), hazeStrength(way / distance, distance));
    gl_Position = uLookAndLens * vec4(position, 1);
}
#else
in vec2 vAt;
in vec4 vColour;
in float vHeight;
in vec3 vRight, vUp;
flat in vec4 vKind, vHaze;
uniform sampler2D uNoise;
out vec4 picture;
void main() {
    float r = dot(vAt, vAt);
    if (r > 1.0) discard;
    // a lit puff; close to the camera and in the ground it fades
    float n = textureLod(uNoise, vAt * 0.17 + vColour.rg * 7.0 + vRight.xy * 0.4, 0.0).r;
    float a = smoothstep(1.0, 0.25, r + (0.5 - n) * 1.3) * vKind.z * clamp(vHeight * 1.5, 0.0, 1.0);
    vec3 normal = normalize(vRight * vAt.x + vUp * vAt.y + cross(vUp, vRight) * sqrt(1.0 - r) + (n - 0.5) * 1.1);
    vec3 light = uAbove.rgb * (0.55 + 0.35 * normal.y)
        + uSunColour.rgb * (0.10 + 0.42 * max(dot(normal, uSun.xyz) * 0.6 + 0.4, 0.0));
    picture = vec4(mix(vColour.rgb * light, vHaze.rgb, vHaze.a) * a, a);
    // A large light that the ground cuts off would show its edge.
    vec3 glow = vColour.rgb * (vColour.a * mix(1.0, clamp(vHeight * 0.8, 0.0, 1.0), vKind.y));
    if (vKind.x > 0.5) picture = vec4(glow * (exp(-r * 4.5) - 0.011), 0);
    if (vKind.x > 1.5) { // a star with five rays
        float c = vAt.x * inversesqrt(r + 1e-6), c2 = c * c;
        float ray = 0.55 + 0.45 * c * (c2 * (16.0 * c2 - 20.0) + 5.0);
        picture = vec4(glow * smoothstep(ray, ray * 0.25, sqrt(r)), 0);
    }
}
#endif
