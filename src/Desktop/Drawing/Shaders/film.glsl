// Light becomes colours as on film: x (2.51 x + 0.03) / (x (2.43 x + 0.59) + 0.14), then a gamma of 2.2. As one fraction
// it takes half the time and differs by a third of the smallest step.
vec3 film(vec3 light) {
    vec3 s = sqrt(light);
    return min(s * (0.63153 + s * (1.41211 + s * 11.31122)) / (1.0 + s * (0.80333 + s * (1.88796 + s * 11.05609))), 1.0);
}
