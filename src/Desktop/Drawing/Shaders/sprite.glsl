// Particles: lit puffs, or lights. Three rows each: place and size, colour, turn with kind and stretch.
#include frame
#ifdef VERTEX
uniform samplerBuffer uRows;
uniform int uFirst;
#include light
out vec2 vAt;
out vec4 vColour;
out float vHeight;
flat out vec4 vKind; // strength, is large, is a star, where it looks into the noise
flat out vec4 vHaze; // colour and strength of the haze before it
flat out vec3 vUpwards, vSunwards; // what its right, upper and near side share with up and with the sun
void main() {
    int row = uFirst + gl_InstanceID * 3;
    vec4 place = texelFetch(uRows, row), shape = texelFetch(uRows, row + 2);
    vColour = texelFetch(uRows, row + 1);
    vAt = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
    mat3 look = transpose(mat3(uLook));
    float s = sin(shape.x), c = cos(shape.x);
    vec3 right = look[0] * c + look[1] * s, up = look[1] * c - look[0] * s;
    vec3 position = place.xyz + (right * vAt.x * shape.z + up * vAt.y) * place.w;
    vHeight = position.y;
    vec3 way = place.xyz - uEye.xyz;
    float distance = length(way);
    float close = clamp((distance - 0.8) * 0.22 / max(shape.z, 0.6), 0.0, 1.0);
    vKind = vec4(vColour.a * close, clamp(place.w - 0.8, 0.0, 1.0), shape.y - 1.0, right.x * 0.4);
    vHaze = vec4(hazeColour(way / distance), hazeStrength(way / distance, distance));
    vUpwards = vec3(right.y, up.y, -look[2].y);
    vSunwards = vec3(dot(right, uSun.xyz), dot(up, uSun.xyz), -dot(look[2], uSun.xyz));
    gl_Position = uLookAndLens * vec4(position, 1);
}
#else
in vec2 vAt;
in vec4 vColour;
in float vHeight;
flat in vec4 vKind, vHaze;
flat in vec3 vUpwards, vSunwards;
uniform sampler2D uNoise;
out vec4 picture;
void main() {
    float r = dot(vAt, vAt);
    if (r > 1.0) discard;
#ifdef PUFF // close to the camera and in the ground it fades
    float n = textureLod(uNoise, vAt * 0.17 + vColour.rg * 7.0 + vKind.w, 0.0).r;
    float a = smoothstep(1.0, 0.25, r + (0.5 - n) * 1.3) * vKind.x * clamp(vHeight * 1.5, 0.0, 1.0);
    vec3 side = vec3(vAt, sqrt(1.0 - r));
    n -= 0.5; // uneven, not a ball
    vec3 light = uAbove.rgb * (0.55 + 0.35 * (dot(side, vUpwards) + n))
        + uSunColour.rgb * (0.10 + 0.42 * max((dot(side, vSunwards) + n) * 0.6 + 0.4, 0.0));
    picture = vec4(mix(vColour.rgb * light, vHaze.rgb, vHaze.a) * a, a);
#else // a large light that the ground cuts off would show its edge
    float c = vAt.x * inversesqrt(r + 1e-6), c2 = c * c;
    float ray = 0.5 + 0.5 * c * (c2 * (16.0 * c2 - 20.0) + 5.0); // a star with five rays
    ray *= ray; // pointed ones, or it would be a flower
    ray = 0.3 + (0.6 + 0.1 * c) * ray * ray;
    float strength = vKind.z > 0.5 ? smoothstep(ray, ray * 0.25, sqrt(r)) : exp(-r * 4.5) - 0.011;
    picture = vec4(vColour.rgb * (vColour.a * mix(1.0, clamp(vHeight * 0.8, 0.0, 1.0), vKind.y) * strength), 0);
#endif
}
#endif
