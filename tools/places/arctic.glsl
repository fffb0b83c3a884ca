// A fjord far in the north, between white mountains, with ice that drifts on it.
const float water = -.12;
#include alpine

uniform float valley, ice;

float above() { return 900.; }

float land(vec2 at, int depth) {
  float far = length(at), aside = at.x / far - valley;
  float own = mountains(at / 2300. + seed * 23., depth), shore = 1500. + 600. * sin(at.x * .0017 + seed * 2.) + 300. * sin(at.x * .005 + seed);
  float rise = smoothstep(shore - 300., 6000., far) * mix(.12, 1., smoothstep(.0, .42, abs(aside)));
  return 2200. * high * own * rise + 90. * smoothstep(shore, shore + 500., far) * own - 60. * smoothstep(shore + 60., shore - 60., far) + 2.;
}
bool isWater(vec2 at) { return land(at, 3) < 0.; }

float relief(vec2 at) {
  float own = clamp((at.y + 8. + 1.6 * sin(at.x * .25 + seed) + 2. * clouds(at * .3 + seed, 3)) * .12, -.8, .16);
  float drifts = .3 * clouds(at * vec2(.45, .9) + seed, 5) + .05 * clouds(at * vec2(2., 6.), 3) - .12;
  float floes = ice > 0. && own < .0 ? min(stones(at, 7., ice).x, .2 + .1 * clouds(at * 1.5, 3)) - .08 : -1.;
  return max(own + drifts * smoothstep(-.4, 0., own), water + floes);
}

vec3 cover(vec2 at, inout vec3 facing) { return mix(vec3(.4, .62, .72), vec3(.82, .86, .9), smoothstep(.5, .9, facing.y)); }
