// Mountains beyond a lake, seen from its stony shore.
const float water = -.12;
#include alpine

uniform float valley, stony;

float above() { return 0.; }

float land(vec2 at, int depth) {
  float far = length(at), aside = at.x / far - valley;
  float own = mountains(at / 2600. + seed * 31., depth), shore = 1150. + 500. * sin(at.x * .0021 + seed * 2.) + 260. * sin(at.x * .0057 + seed);
  float rise = smoothstep(shore, 7500., far) * mix(.45, 1., smoothstep(.02, .38, abs(aside)));
  return 2300. * high * own * rise + 190. * smoothstep(shore, shore + 700., far) * own - 60. * smoothstep(shore + 60., shore - 60., far) + 2.;
}

bool isWater(vec2 at) { return land(at, 3) < 0.; }

vec2 pebbles(vec2 at) {
  vec2 small = stones(at, .11, .9), middle = stones(at + 7., .3, .06 + .5 * stony), large = stones(at + 3., 1.1, .03 + .07 * stony);
  vec2 most = small.x > middle.x ? small : middle;
  return most.x > large.x ? most : large;
}

float bank(vec2 at) { return clamp((at.y + 6.6 + 1.4 * sin(at.x * .3 + seed) + 1.5 * clouds(at * .4 + seed, 3)) * .06, -.8, .02) - .03; }

float relief(vec2 at) {
  float own = bank(at);
  if (own < water - .45) return own;
  float snow = season > .5 ? .1 + .22 * clouds(at * .7 + seed, 5) : 0.;
  return own + max(pebbles(at).x, snow * smoothstep(water - .02, water + .06, own));
}

vec3 cover(vec2 at, inout vec3 facing) {
  vec2 stone = pebbles(at); float rough = clouds(vec3(at, relief(at)) * 30., 4);
  if (season > .5 && relief(at) > bank(at) + stone.x + .002) return vec3(.82, .85, .9);
  facing = normalize(facing + vec3(rough - .5, 0, rough - .5) * .7);
  vec3 dry = mix(mix(vec3(.11, .105, .105), vec3(.2, .17, .14), fract(stone.y * 7.)), vec3(.42, .4, .37), stone.y * stone.y);
  return mix(vec3(.1, .085, .07), dry, smoothstep(.0, .012, stone.x)) * (.55 + .9 * rough);
}
