// Ridges in the mist, one behind the other, as dark as ink on white: what a second exposure leaves in a portrait.
// `peaks` is 1 for mountains behind the firs.
uniform float seed, peaks;

const int rows = 7;

float fir(vec2 at, float own) {
  float up = at.y, side = abs(at.x + .05 * (own - .5) * up), whorl = fract(up * (9. + 5. * own) + .25 * noise(vec3(at * 9., own * 90.)));
  return step(0., up) * step(up, 1.) * step(side, .235 * pow(1. - up, .85) * (.42 + .75 * (1. - whorl)) + .008);
}
// Rock falls off to both sides of a summit, in steps.
float summits(vec2 at) {
  float sum = 0., part = .5;
  for (int n = 0; n < 6; n++) { sum += part * abs(2. * hills(at).x - 1.); at = at * 2.1 + 3.7; part *= .46; }
  return 1. - sum * 1.3;
}

// Firs stand close together, and overlap.
float grown(vec2 at, float base, float size, float row) {
  float found = 0., gap = size * .23, middle = floor(at.x / gap);
  for (float n = -2.; n < 3.; n++) {
    float own = chance(vec2(middle + n, row * 7. + seed)), x = (middle + n + .5 + .6 * (fract(own * 31.) - .5)) * gap;
    vec2 q = vec2(at.x - x, at.y - base + .06 * size) / (size * (.55 + .45 * own));
    found = max(found, fir(q, own));
  }
  return found;
}

vec4 shade(vec3 ray) {
  vec2 at = ray.xy / -ray.z * 1.15; // from -0.5 to 0.5
  float tone = 1.;
  for (int n = 0; n < rows; n++) {
    float row = float(n), near = row / float(rows - 1), foot = .2 - .62 * pow(near, 1.15), size = .035 + .2 * near * near;
    bool isRock = peaks > 0. && n < 3;
    float ridge = foot + .1 * (clouds(vec2(at.x * 2.2 + row * 17., seed * 5. + row), 6) - .35) + .16 * at.x * at.x;
    if (isRock) ridge = foot - .04 + .2 * summits(vec2(at.x * (2.4 + .6 * row) + row * 17. + seed * 3., 1.5));
    float land = step(at.y, ridge), cover = isRock ? land : max(land, grown(at, ridge, size, row));
    float dark = mix(.86, .02, pow(near, .8)), below = ridge - at.y;
    // Mist lies in the valleys before the next ridge, snow on the summits.
    float mist = (1. - near) * smoothstep(-.03, .13, below) * (.5 + .5 * clouds(at * vec2(3., 7.) + row * 5., 4));
    float snow = isRock ? .5 * smoothstep(.42, .56, clouds(vec2(at.x * 30. + below * 26., below * 14.) + row, 5) + .5 * (.07 - below)) : 0.;
    if (isRock) dark -= .22;
    tone = mix(tone, clamp(dark + mist * .8 + snow, 0., 1.), cover);
  }
  return vec4(vec3(tone * tone * .9), 4.);
}
