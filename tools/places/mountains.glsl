// High peaks across a valley, seen from a meadow far above it.
const float water = -60.;
#include alpine

uniform float valley;

float above() { return 560.; }
bool isWater(vec2 at) { return false; }

float land(vec2 at, int depth) {
  float far = length(at), aside = at.x / far - valley;
  float own = mountains(at / 3000. + seed * 17., depth);
  return 2500. * high * own * smoothstep(900., 6500., far) * mix(.6, 1., smoothstep(.02, .35, abs(aside))) + 260. * own - 620.;
}

float hump(vec2 at) {
  float edge = max(0., -at.y - 7.5 - 2. * sin(at.x * .22 + seed * 2.));
  return .5 * clouds(at * .33 + seed, 4) - .28 - .035 * edge * edge;
}
// None lies where people stand.
vec2 rocks(vec2 at) { return stones(at + seed * 5., 1.2, .07) * vec2(smoothstep(1.2, 2.6, abs(at.x)), 1); }

// Blades stand in tufts.
float grass(vec2 at) {
  vec2 place = turned * at / .028, cell = floor(place);
  return (.03 + .13 * clouds(at * 2.3, 3) * chance(cell)) * (1. - length(place - cell - .5));
}

float relief(vec2 at) {
  float own = hump(at);
  if (own < -3.) return own;
  return own + max(rocks(at).x, season > .5 ? .26 + .3 * clouds(at * .8 + seed, 5) : grass(at));
}

vec3 cover(vec2 at, inout vec3 facing) {
  vec2 rock = rocks(at); float rough = clouds(vec3(at, relief(at)) * 22., 4);
  if (relief(at) < hump(at) + rock.x + .002) {
    facing = normalize(facing + vec3(rough - .5, 0, rough - .5));
    if (season > .5 && facing.y > .45 + .5 * rough) return vec3(.82, .85, .9);
    return mix(vec3(.15, .145, .14), vec3(.36, .35, .32), rock.y) * (.5 + rough);
  }
  if (season > .5) return vec3(.82, .85, .9);
  facing = normalize(facing * .4 + vec3(0, 1, 0));
  vec2 cell = floor(turned * at / .028); float own = chance(cell + 3.), patch_ = clouds(at * .9 + seed, 4);
  if (own > .998 - .02 * smoothstep(.48, .65, patch_)) return chance(cell + 7.) < .5 ? vec3(.8, .78, .7) : chance(cell + 7.) < .75 ? vec3(.75, .5, .05) : vec3(.36, .2, .5);
  vec3 green = mix(vec3(.05, .075, .018), vec3(.17, .165, .06), .55 * own + .7 * (patch_ - .2));
  return green * (.4 + 12. * grass(at));
}
