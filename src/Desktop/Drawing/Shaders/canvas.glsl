// Letters, boxes, rings and pictures of the canvas. A batch may mix them all.

#ifdef VERTEX
layout(location = 0) in vec3 aPosition; // pixels times depth, and the depth
layout(location = 1) in vec2 aInside;
layout(location = 2) in vec4 aColour;
layout(location = 3) in vec4 aSecond;
layout(location = 4) in vec4 aNumbers;
layout(location = 5) in vec4 aShape;
uniform vec2 uScreen;
out vec2 inside;
out vec4 colour;
flat out vec4 second;
flat out vec4 numbers;
flat out vec4 shape;

void main() {
    inside = aInside;
    colour = aColour;
    second = aSecond;
    numbers = aNumbers;
    shape = floor(aShape * 255.0 + 0.5);
    float depth = aPosition.z;
    vec2 place = vec2(2.0, -2.0) * aPosition.xy / uScreen + vec2(-1.0, 1.0) * depth;
    gl_Position = vec4(place, depth - 0.04, depth); // cut off below 0.02: behind the eye all would be upside down
}
#endif

#ifdef FRAGMENT
in vec2 inside;
in vec4 colour;
flat in vec4 second;
flat in vec4 numbers;
flat in vec4 shape;
uniform sampler2D uAtlas;
uniform sampler2D uPicture;
out vec4 result;

#ifndef SHAPE
#define SHAPE shape.x
#endif

vec4 ink(vec4 c) { return vec4(c.rgb * c.a, c.a); }
vec4 over(vec4 top, vec4 below) { return top + below * (1.0 - top.a); }
bool has(float bits, float bit) { return mod(floor(bits / bit), 2.0) > 0.5; }

vec4 picture() {
    vec4 t = texture(uPicture, inside);
    return vec4(t.rgb * colour.rgb, 1.0) * t.a * colour.a;
}

// numbers: reach in pixels, outline, softness, weight; shape.y: bevel
vec4 field() {
    float edge = (texture(uAtlas, inside).r - 0.5) * numbers.x + numbers.w;
    vec4 c = colour;
    if (shape.y > 0.5) {
        // Light falls on upper left edges of item pictures.
        float width = shape.y * 0.25;
        vec2 slope = vec2(dFdx(edge), dFdy(edge));
        slope /= max(length(slope), 1e-4);
        float light = dot(-slope, vec2(-0.39, 0.92));
        float near = 0.8 * (1.0 - smoothstep(width - 0.8, width + 0.8, edge))
            + 0.2 * clamp(1.0 - edge / (width * 3.5), 0.0, 1.0);
        c.rgb = light > 0.0 ? mix(c.rgb, vec3(1.0, 0.95, 0.88), light * near * 0.42) : c.rgb * (1.0 + light * near * 0.55);
    }
    vec4 drawn = ink(c) * clamp(edge / (1.0 + 2.0 * numbers.z) + 0.5, 0.0, 1.0);
    return numbers.y > 0.0 ? over(drawn, ink(second) * clamp(edge + numbers.y + 0.5, 0.0, 1.0)) : drawn;
}

// Distance to a box whose corners may be cut or round; negative inside.
float boxEdge(vec2 p, vec2 half_, float cut, float corners) {
    float corner = p.y < 0.0 ? (p.x < 0.0 ? 1.0 : 2.0) : (p.x < 0.0 ? 8.0 : 4.0);
    bool isCut = has(corners, corner);
    bool isRound = has(corners, 16.0);
    float radius = isRound && isCut ? cut : 0.0;
    vec2 d = abs(p) - half_ + radius;
    float plain = min(max(d.x, d.y), 0.0) + length(max(d, 0.0)) - radius;
    return isCut && !isRound ? max(plain, (d.x + d.y + cut) * 0.70710678) : plain;
}

// numbers: half size, corner cut, border; shape.y: corners, shape.z: softness
vec4 box() {
#ifdef FADE
    vec2 beyond = abs(inside) - numbers.xy;
    vec4 c = ink(colour) * clamp(0.5 - max(beyond.x, beyond.y), 0.0, 1.0);
#else
    float edge = boxEdge(inside, numbers.xy, numbers.z, shape.y);
    float soft = shape.z * 0.5;
    if (soft > 0.0) {
        float t = clamp(0.5 - edge / (2.0 * soft), 0.0, 1.0);
        return ink(colour) * (t * t * (3.0 - 2.0 * t));
    }
    // The border goes over the face before the edge is cut, or the face would shine through as a thin line.
    vec4 c = ink(colour);
    if (numbers.w > 0.0)
        c = over(ink(second) * clamp(edge + numbers.w + 0.5, 0.0, 1.0), c);
    c *= clamp(0.5 - edge, 0.0, 1.0);
#endif
    // Gradients over dark areas would show bands.
    float noise = fract(52.9829 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584)))) - 0.5;
    c.rgb += noise / 255.0 * c.a;
    return c;
}

// numbers: radius, thickness, -, filled part
vec4 ring() {
    float r = length(inside);
    float cover = clamp(0.5 + min(numbers.x - r, r - (numbers.x - numbers.y)), 0.0, 1.0);
    float turn = fract(atan(inside.x, -inside.y) / 6.2831853 + 1.0);
    float full = clamp(min(turn, numbers.w - turn) * 6.2831853 * max(r, 1.0) + 0.5, 0.0, 1.0);
    full = numbers.w >= 1.0 ? 1.0 : numbers.w <= 0.0 ? 0.0 : full;
    return over(ink(colour) * full, ink(second) * (1.0 - full)) * cover;
}

void main() {
    float kind = SHAPE;
    if (kind < 0.5)
        result = picture();
    else if (kind < 1.5)
        result = field();
    else if (kind < 2.5)
        result = box();
    else
        result = ring();
}
#endif
