// Particles. Three rows each: place and size, colour, turn with kind and stretch.
#include frame
#ifdef VERTEX
uniform samplerBuffer uRows;
uniform int uFirst;
out vec2 vAt;
out vec4 vColour;
out vec3 vPosition, vRight, vUp;
flat out vec3 vKind;
void main() {
    int row = uFirst + gl_InstanceID * 3;
    vec4 place = texelFetch(uRows, row), shape = texelFetch(uRows, row + 2);
    vColour = texelFetch(uRows, row + 1);
    vAt = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
    vec3 x = vec3(uLook[0][0], uLook[1][0], uLook[2][0]), y = vec3(uLook[0][1], uLook[1][1], uLook[2][1]);
    float s = sin(shape.x), c = cos(shape.x);
    vRight = x * c + y * s;
    vUp = y * c - x * s;
    vPosition = place.xyz + (vRight * vAt.x * shape.z + vUp * vAt.y) * place.w;
    vKind = vec3(shape.y, shape.z, place.w);
    gl_Position = uLookAndLens * vec4(vPosition, 1);
}
#else
#include light
in vec2 vAt;
in vec4 vColour;
in vec3 vPosition, vRight, vUp;
flat in vec3 vKind;
out vec4 picture;
void main() {
    float r = dot(vAt, vAt);
    if (r > 1.0) discard;
    // A large light that the ground cuts off shows its edge.
    float low = mix(1.0, clamp(vPosition.y * 0.8, 0.0, 1.0), clamp(vKind.z - 0.8, 0.0, 1.0));
    if (vKind.x > 1.5) { // a star
        float ray = 0.55 + 0.45 * cos(atan(vAt.y, vAt.x) * 5.0);
        picture = vec4(vColour.rgb * smoothstep(ray, ray * 0.25, sqrt(r)) * vColour.a * low, 0);
    }
    else if (vKind.x > 0.5) // a glow
        picture = vec4(vColour.rgb * (exp(-r * 4.5) - 0.011) * vColour.a * low, 0);
    else { // a lit puff; close to the camera and in the ground it fades
        float n = textureLod(uNoise, vAt * 0.17 + vColour.rg * 7.0 + vRight.xy * 0.4, 0.0).r;
        float a = smoothstep(1.0, 0.25, r + (0.5 - n) * 1.3) * vColour.a * clamp(vPosition.y * 1.5, 0.0, 1.0);
        a *= clamp((length(vPosition - uEye.xyz) - 0.8) * 0.22 / max(vKind.y, 0.6), 0.0, 1.0);
        vec3 back = normalize(cross(vRight, vUp));
        vec3 normal = normalize(vRight * vAt.x + vUp * vAt.y - back * sqrt(max(1.0 - r, 0.0)) + (n - 0.5) * 1.1);
        vec3 light = uAbove.rgb * (0.55 + 0.35 * normal.y)
            + uSunColour.rgb * (0.10 + 0.42 * max(dot(normal, uSun.xyz) * 0.6 + 0.4, 0.0));
        picture = vec4(haze(vColour.rgb * light, vPosition) * a, a);
    }
}
#endif
