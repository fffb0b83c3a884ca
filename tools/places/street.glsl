// Streets: of a large city, a boulevard with a tower at its end, an old village, and one full of signs in the rain.
// Within them x runs across and -z along the street. `wide` is half the way from house to house, `walk` what belongs to walkers.
// KIND, NIGHT, SNOW and TREES are known before it is translated. Each function is translated anew wherever it is called, so few are called twice.
uniform float seed, sunX, sunY, ahead, bend, aside, wide, walk, storeys, lot, lamps, wet, traffic, haze, hue;

#ifndef NIGHT
#define NIGHT 0
#endif
#ifndef SNOW
#define SNOW 0
#endif
#ifndef TREES
#define TREES 0
#endif
#define CITY 0
#define PARIS 1
#define VILLAGE 2
#define NEON 3
#define is(other) (KIND == other)

const float wall = 0., pane = 1., trim = 2., shutter = 3., iron = 4., cloth = 5., shop = 6., slate = 7., board = 8., plant = 9.;
const float ground = 10., body = 11., leaf = 12., bulb = 13., sign_ = 14., post = 15.;

// What is the same for all rays of a picture.
vec3 sun, direct, above, around, veil;

struct House { float from, to, high, own, side; };
// What a ray meets, and the place on it.
struct Seen { float far; vec3 facing; float what, own; vec2 on; };

float chanceOf(float a, float b) { return chance(vec2(a + 4000.5, b * 7. + seed * 131. + 900.5)); }

vec3 neonTint(float n) {
  n = fract(n);
  vec3 own = hue < .5 ? vec3(1, .07, .42) : hue < 1.5 ? vec3(.05, .3, 1) : hue < 2.5 ? vec3(1, .42, .1) : vec3(.42, .1, 1);
  vec3 other = hue < .5 ? vec3(.1, .55, 1) : hue < 1.5 ? vec3(.05, .9, .95) : hue < 2.5 ? vec3(1, .08, .2) : vec3(1, .12, .55);
  return n < .4 ? own : n < .7 ? other : n < .86 ? vec3(1, .62, .3) : vec3(.8, .9, 1);
}

// ---- houses ----

House houseAt(float z, float side) {
  float k = floor(z / lot), from = lot * (k + .4 * chanceOf(k, side));
  float other = z < from ? k - 1. : k + 1., end = lot * (other + .4 * chanceOf(other, side));
  float own = chanceOf(min(k, z < from ? other : k), side * 3.), levels = floor(storeys * (is(PARIS) ? 1. : .7 + .65 * fract(own * 17.)) + .5);
  float high = is(VILLAGE) ? 2.9 * levels + .5 + .5 * own : is(PARIS) ? 4.4 + 3.3 * levels : 4.5 + 3.5 * levels;
  return House(min(from, end), max(from, end), high, own, side);
}

// Where a ray meets the houses as plain blocks, and whether it does so in front (0), at a side (1) or on a roof (2).
vec2 blocks(vec3 from, vec3 to, out House house) {
  float side = to.x > 0. ? 1. : -1., far = max(0., (side * wide - from.x) / to.x);
  for (int i = 0; i < 7; i++) {
    vec3 at = from + to * far;
    house = houseAt(at.z, side);
    if (at.y < house.high) return vec2(far, i == 0 ? 0 : 1);
    float next = ((to.z < 0. ? house.from : house.to) - from.z) / to.z + .002, roof = to.y < 0. ? (house.high - from.y) / to.y : 1e9;
    if (roof < next) return vec2(roof, 2);
    far = next;
    if (abs(from.x + to.x * far) > wide + 16.) break;
  }
  return vec2(-1);
}

// How far a front stands out, and what it is there. `bay` is the place in its bay, and which one it is.
vec2 relief(float z, float y, House house, out vec4 bay) {
  float wideBay = is(PARIS) ? 2.5 : is(VILLAGE) ? 3.1 : 2.3 + 1.4 * house.own, first = is(VILLAGE) ? 2.9 : 4.4, storey = is(VILLAGE) ? 2.9 : is(PARIS) ? 3.3 : 3.5;
  float count = max(1., floor((house.to - house.from) / wideBay + .5)), u = (z - house.from) / (house.to - house.from) * count;
  bay = vec4((fract(u) - .5) * (house.to - house.from) / count, y < first ? y : fract((y - first) / storey) * storey, floor(u), y < first ? -1. : floor((y - first) / storey));
  float x = abs(bay.x), up = bay.y, top = house.high - y, own = house.own, which = chanceOf(bay.z + house.from, bay.w + house.side * 11.);
#if KIND == VILLAGE
  if (top < .22) return vec2(.42, slate);
  if (bay.w < 0.) {
    if (which < .45) return x < .52 && up < 2.15 ? vec2(-.22, shutter) : x < .66 && up < 2.3 ? vec2(.04, trim) : vec2(0, wall);
  } else if (which < .12) return vec2(0, wall);
  float low = bay.w < 0. ? 1.15 : .95;
  if (up > low && up < low + 1.3) {
    if (x < .46) return x < .035 || abs(up - low - .65) < .03 || x > .41 ? vec2(-.14, trim) : vec2(-.18, pane);
    if (x < .96) return vec2(.05 + .015 * step(.5, fract(up * 11.)), shutter);
  }
  if (which > .4 && up > low - .28 && up < low + .2 && x < .55) return up < low - .06 ? vec2(.26, iron) : vec2(.3 + .12 * sin(z * 17.) * sin(y * 23. + z * 9.), plant);
  // Something climbs up beside some doors.
  float climbs = sin(z * 1.9 + own * 40.) + .5 * sin(y * 2.3 + z * 3.) + .25 * sin(z * 11. + y * 7.) + .2 * sin(y * 17. - z * 5.);
  if (own > .5 && y > 2.3 && climbs > 1. + .12 * abs(y - 2.8)) return vec2(min(.4, (climbs - 1.) * .6) + .05 * sin(z * 31.) * sin(y * 27.), plant);
  return vec2(0, wall);
#elif KIND == PARIS
  float level = floor((house.high - 4.4) / 3.3);
  if (bay.w >= level - 1.) {
    if (up < .3) return vec2(.55, trim);
    if (x < .62 && up < 2.35) return x < .45 && up > .4 && up < 2. ? vec2(-.12, pane) : vec2(.02, trim);
    return vec2(-(up - .3) * .42, slate);
  }
  bool hasBalcony = abs(bay.w - 1.) < .5 || abs(bay.w - level + 2.) < .5;
  if (bay.w >= 0.) {
    if (up < .16 && hasBalcony) return vec2(.53, trim);
    if (up < 1.05 && hasBalcony && (fract(z * 5.) < .42 || up > .96 || up < .28)) return vec2(.5, iron);
    if (x < .58 && up > .12 && up < 2.6) {
      if (up < .95 && !hasBalcony && (fract(z * 7.) < .45 || up > .87)) return vec2(.12, iron);
      return x < .04 || x > .5 || abs(up - 1.95) < .04 ? vec2(-.22, trim) : vec2(-.28, pane);
    }
    if (x < .78 && up < 2.85) return vec2(.07, trim);
    return up > 3.15 ? vec2(.12, trim) : vec2(0, wall);
  }
#endif
  if (bay.w < 0.) {
    if (up > 4.05) return vec2(.28, trim);
    if (up > 3.2) return vec2(.16, board);
    if (up > 2.55 && fract(own * 13.) < .55) return vec2((3.2 - up) * 1.5 + .12, cloth);
    if (x > .95 + own * .2 || up < .45) return vec2(.02, trim);
    return x < .03 || abs(up - 2.4) < .04 ? vec2(-.12, iron) : vec2(-.3, shop);
  }
  if (top < .5) return vec2(.35, trim);
  if (own > .72 && !is(NEON)) return x > 1. || up < .25 || up > 3.25 ? vec2(.06, trim) : vec2(-.03, pane);
  if (is(NEON) && which > .8 && up < .75 && x < .5) return vec2(.45, trim);
  float broad = .55 + .35 * own;
  if (x < broad && up > .85 && up < 2.75) return x > broad - .06 || x < .025 || abs(up - 1.9) < .03 ? vec2(-.2, iron) : vec2(-.26, pane);
  if (x < broad + .12 && up > .7 && up < .85) return vec2(.12, trim);
  return vec2(own > .4 && x > broad + .3 ? .1 : 0., wall);
}

// Goes through what stands out until it is within, then closer, and at last to both sides, to see which way it faces.
Seen front(vec3 from, vec3 to, House house) {
  const int steps = 24;
  float side = house.side, before = max(0., (side * (wide - .85) - from.x) / to.x), behind = (side * (wide + .32) - from.x) / to.x;
  float near = before, t = before, pitch = (behind - before) / float(steps); bool isWithin = false;
  Seen seen; vec2 slope = vec2(0);
  for (int i = 0; i < steps + 7; i++) {
    int late = i - steps;
    float there = late >= 4 ? t : isWithin ? (near + t) * .5 : before + pitch * float(i);
    vec3 at = from + to * there; vec4 bay;
    if (late == 5) at.y += .04;
    if (late == 6) at.z += .04;
    vec2 here = relief(at.z, at.y, house, bay);
    if (late == 4) { seen = Seen(t, vec3(0), here.y, chanceOf(bay.z + house.from, bay.w + house.side * 5.), bay.xy); slope = here.xx; }
    else if (late == 5) slope.x = here.x - slope.x;
    else if (late == 6) slope.y = here.x - slope.y;
    else if (abs(at.x) > wide - here.x) { t = there; isWithin = true; if (late < 0) i = steps - 1; }
    else { near = there; if (!isWithin) t = there; }
  }
  slope = clamp(slope / .04, -3., 3.);
  seen.facing = normalize(vec3(-side, -slope.x, -slope.y));
  return seen;
}

// ---- what stands in the street ----

float box(vec3 at, vec3 size, float edge) { vec3 q = abs(at) - size + edge; return length(max(q, 0.)) + min(max(q.x, max(q.y, q.z)), 0.) - edge; }
float car(vec3 at, float own) {
  float up = at.y - .95, tall = own > .7 ? .42 : .27;
  float low = box(at - vec3(0, .64, 0), vec3(.9, .34, 2.2), .2);
  float cabin = box(at - vec3(0, 1.02 + tall * .5, .25), vec3(.76 - .22 * up, tall + .12, 1.45 - up * 1.1), .12) * .75;
  return min(min(low, cabin), max(length(vec2(at.y - .33, abs(at.z) - 1.35)) - .33, abs(at.x) - .88));
}

void cars(vec3 from, vec3 to, inout Seen seen) {
  for (int n = 0; n < 60; n++) {
    int lane = n / 15; float k = float(n % 15), own = chanceOf(k, 40. + float(lane));
    bool isParked = lane == 0 || lane == 3;
    if (own > (isParked ? is(NEON) ? 0. : .8 : .5) * traffic) continue;
    float x = (wide - walk) * (lane == 0 ? -.82 : lane == 1 ? -.28 : lane == 2 ? .28 : .82), way = x < 0. ? -1. : 1.;
    vec3 middle = vec3(x + fract(own * 53.) - .5, 0, -(isParked ? 6.2 : 13.) * (k + .9 * fract(own * 23.)) - (lane > 1 ? 26. : 15.));
    vec3 a = (middle + vec3(-1, 0, -2.3) - from) / to, b = (middle + vec3(1, 1.9, 2.3) - from) / to, low = min(a, b), high = max(a, b);
    float t = max(0., max(low.x, max(low.y, low.z))), end = min(min(high.x, min(high.y, high.z)), seen.far), kindOf = fract(own * 37.), d = 0.;
    vec3 facing = vec3(0); int late = 0;
    for (int i = 0; i < 50 && t < end && late < 4; i++) {
      vec3 at = (from + to * t - middle) * vec3(1, 1, way);
      if (late > 0) at[late - 1] += .02;
      float here = car(at, kindOf);
      if (late > 0) { facing[late - 1] = here - d; late++; }
      else if (here < .008) { d = here; late = 1; }
      else t += here;
    }
    if (late < 4) continue;
    vec3 at = (from + to * t - middle) * vec3(1, 1, way);
    // Moving ones have their lights on: white in front, red behind.
    float spot = abs(at.z) > 1.85 && !isParked ? smoothstep(.17, .1, length((vec2(abs(at.x), at.y) - vec2(.64, .7)) * vec2(.7, 1.3))) * -sign(at.z) : 0.;
    bool isGlass = at.y > 1. && at.y < 1.2 + (kindOf > .7 ? .3 : .13) && abs(facing.y) < .014, isTyre = length(vec2(at.y - .33, abs(at.z) - 1.35)) < .34;
    seen = Seen(t, normalize(facing) * vec3(1, 1, way), body, fract(own * 91.), vec2(spot, isTyre ? 2 : isGlass ? 1 : 0));
  }
}

void pole(vec3 from, vec3 to, vec3 middle, float thick, inout Seen seen) {
  vec2 off = middle.xz - from.xz; float t = dot(off, to.xz) / dot(to.xz, to.xz), miss = length(off - to.xz * t), y = from.y + to.y * t;
  if (t > 0. && t < seen.far && miss < thick && y < middle.y && y > 0.) seen = Seen(t, normalize(vec3(from.x - middle.x, 0, from.z - middle.z) + .01), post, thick, vec2(0));
}

#if TREES
void leaves(vec3 from, vec3 to, inout Seen seen) {
  const vec3 size = vec3(3.2, 3.3, 4.);
  for (int n = 0; n < 13; n++) {
    float k = float(n), own = chanceOf(k, 9.);
    vec3 middle = vec3(-wide + walk - .9, 6.6 + 1.6 * own, -k * 8. - 12. - 3. * own);
    pole(from, to, middle, .14, seen);
    vec3 o = (from - middle) / (size * 1.25), d = to / (size * 1.25);
    float a = dot(d, d), b = dot(o, d), root = b * b - a * (dot(o, o) - 1.);
    if (root < 0.) continue;
    float t = (-b - sqrt(root)) / a, pitch = 2. * sqrt(root) / a / 22.;
    if (t < 0.) continue;
    t += pitch * chance(vec3(to.xy * 9999., turn));
    for (int i = 0; i < 22 && t < seen.far; i++, t += pitch) {
      vec3 at = from + to * t, q = (at - middle) / size; float large = noise(at * 1.25), fine = noise(at * 5.);
      float full = 1. - dot(q, q) + 2.3 * (large - .52);
      // In winter only twigs are left.
      if (full < .05 || (SNOW == 1 ? abs(fine - .5) > .04 : fine < .53)) continue;
      float thin = clamp(.5 + .45 * dot(q, sun) + .9 * (large - .5) + (.5 - full) * .3, .08, 1.);
      seen = Seen(t, normalize(q + 1.6 * vec3(fine - .6, large - .4, fract(fine * 9.) - .5)), leaf, fract(fine * 13.), vec2(thin, fine));
    }
  }
}
#endif

// Lamps stand on both sides.
vec3 lampAt(float k, float side) { return vec3(side * (wide - (is(VILLAGE) ? .5 : walk - .4)), is(VILLAGE) ? 3.6 : 6.2, -k * 15. - (side > 0. ? 19. : 11.)); }
void bulbs(vec3 from, vec3 to, inout Seen seen) {
  for (int n = 0; n < 24; n++) {
    vec3 middle = lampAt(float(n / 2), n % 2 == 0 ? -1. : 1.); float t = dot(middle - from, to);
    if (!is(VILLAGE)) pole(from, to, middle, .07, seen);
    if (t > 3. && t < seen.far && length(from + to * t - middle) < (is(VILLAGE) ? .09 : .15)) seen = Seen(t, -to, bulb, 0., vec2(0));
  }
}

#if KIND == NEON
// Invented signs: a few strokes in each field.
float strokes(vec2 at, float own) {
  vec2 cell = floor(at), within = fract(at) - .5; float ink = 0.;
  for (int i = 0; i < 4; i++) {
    float a = chanceOf(cell.y * 5. + float(i), own * 50.), b = fract(a * 31.);
    vec2 q = a < .5 ? within : within.yx;
    ink = max(ink, smoothstep(.07, .045, abs(q.y - (floor(b * 4.) - 1.5) * .22)) * step(abs(q.x), .2 + .2 * fract(a * 7.)));
  }
  return ink;
}

void signs(vec3 from, vec3 to, inout Seen seen) {
  if (to.z > -.01) return;
  for (int n = 0; n < 68; n++) {
    float side = n % 2 == 0 ? -1. : 1., k = float(n / 2), own = chanceOf(k, 60. + side), other = fract(own * 61.), third = fract(own * 173.);
    float t = (-3.2 * (k + own) - 7. - from.z) / to.z; vec3 at = from + to * t;
    float broad = .7 + 1.3 * other, tall = own < .3 ? broad * .6 : 1.6 + 4. * third, low = 3.2 + 9. * fract(own * 397.) * fract(own * 397.);
    vec2 on = vec2(wide - .35 - at.x * side, at.y - low);
    if (t < seen.far && on.x > 0. && on.x < broad && on.y > 0. && on.y < tall) {
      vec2 edge = min(on, vec2(broad, tall) - on);
      seen = Seen(t, vec3(0, 0, 1), sign_, own, vec2(on.x / broad, on.y / tall * max(1., floor(tall / broad))));
      seen.facing.x = abs(min(edge.x, edge.y) - .1);
    }
  }
}
#endif

// ---- light ----

vec3 byLamps(vec3 at, vec3 facing) {
  vec3 sum = vec3(0);
  for (int n = 0; n < 4; n++) {
    float side = n < 2 ? -1. : 1., k = floor((-at.z - (side > 0. ? 19. : 11.)) / 15.) + float(n % 2);
    vec3 way = lampAt(k, side) - at; float square = dot(way, way) + .3;
    sum += vec3(1, .69, .4) * max(0., dot(way, facing) * inversesqrt(square) * .85 + .15) / square;
  }
  sum *= is(VILLAGE) ? 3. : is(NEON) ? 1. : 13.;
  // Shop windows and signs light what is before them.
  float close = max(0., wide - abs(at.x)), part = at.z / 5., k = floor(part);
  vec3 tint = vec3(1, .7, .42) * .28;
  if (is(NEON)) tint = mix(neonTint(chanceOf(k, sign(at.x))), neonTint(chanceOf(k + 1., sign(at.x))), smoothstep(0., 1., part - k)) * .34 + .03;
  if (!is(VILLAGE)) sum += tint * exp(-close / (is(NEON) ? 6. : 3.)) * exp(-max(at.y - 3., 0.) / (is(NEON) ? 9. : 2.5));
  return (sum + (is(NEON) ? neonTint(.1) * .07 : vec3(.02, .018, .02))) * lamps;
}

// How much of the sun reaches a place, past houses and leaves.
float open(vec3 at) {
  House house;
  if (NIGHT == 1 || blocks(at, sun, house).x > 0.) return 0.;
  if (TREES == 0 || SNOW == 1 || at.y > 7.) return 1.;
  float far = ((wide - walk + .9) * sign(sun.x) - at.x) / sun.x; vec3 there = at + sun * far;
  if (far < 0.) return 1.;
  float cover = smoothstep(3.4, 2., abs(there.y - 7.));
  return 1. - cover * smoothstep(.34, .46, noise(there * vec3(0, 1.8, 1.8)));
}

vec3 lit(vec3 colour, vec3 facing, vec3 at) {
  float free = mix(is(VILLAGE) ? .45 : .5, 1., smoothstep(0., wide * 1.6, at.y)), towards = dot(facing, sun);
  vec3 fromSky = above * 1.9 * (.5 + .5 * facing.y) * free + around * free * (.7 + .3 * facing.z);
  // Sunlit walls and ground light up the shade.
  vec3 back = direct * vec3(.05, .043, .035) * smoothstep(.02, .3, sunY), sunny = vec3(0);
  if (towards > 0.) sunny = direct * .32 * towards * open(at + facing * .05);
  return colour * (sunny + fromSky + back + (NIGHT == 1 || lamps > 0. ? byLamps(at, facing) : vec3(0)));
}

// What a thing is made of: its colour, its own light, and how much it mirrors.
void made(vec3 at, vec3 to, inout Seen seen, out vec3 colour, out vec3 glow, out float shine) {
  float what = seen.what, own = seen.own, side = sign(at.x); House house = houseAt(at.z, side);
  float rough = clouds(at * (what == ground ? 1.4 : .7), 5), fine = noise(at * vec3(7, 7, 7)), streak = 0., kindOf = house.own;
  glow = vec3(0); shine = 0.;
  if (is(VILLAGE)) colour = kindOf < .25 ? vec3(.62, .5, .34) : kindOf < .45 ? vec3(.66, .59, .48) : kindOf < .65 ? vec3(.58, .34, .22) : kindOf < .85 ? vec3(.68, .63, .55) : vec3(.6, .42, .3);
  else if (is(PARIS)) colour = mix(vec3(.5, .44, .35), vec3(.6, .54, .45), kindOf);
  else colour = kindOf < .2 ? vec3(.27, .13, .09) : kindOf < .45 ? vec3(.42, .36, .29) : kindOf < .6 ? vec3(.2, .19, .19) : kindOf < .8 ? vec3(.5, .47, .42) : vec3(.3, .21, .16);
  // Dampness comes up from the ground.
  colour *= (is(VILLAGE) ? .85 : .72) * (.2 + 1.15 * rough) * (.88 + .2 * fine) * mix(.72, 1., smoothstep(0., 1.2, at.y + rough - .5));
  if (what == trim) colour = mix(colour, vec3(.5, .47, .42), is(NEON) ? .2 : .5);
  else if (what == iron) colour = is(VILLAGE) ? vec3(.32, .14, .08) : vec3(.03);
  else if (what == shutter) colour = (kindOf < .3 ? vec3(.07, .16, .2) : kindOf < .6 ? vec3(.08, .15, .09) : kindOf < .8 ? vec3(.22, .1, .06) : vec3(.2, .28, .33)) * (.6 + .8 * rough);
  else if (what == cloth) colour = kindOf < .2 ? vec3(.3, .04, .03) : kindOf < .4 ? vec3(.04, .1, .07) : kindOf < .6 ? vec3(.4, .36, .29) : vec3(.05, .065, .11);
  else if (what == slate) colour = (is(VILLAGE) ? mix(vec3(.3, .13, .07), vec3(.45, .25, .15), fine) : vec3(.13, .145, .165)) * (.7 + .5 * rough);
  else if (what == plant) { float petal = chance(floor(at * 26.) + 4000.); colour = petal + fine > 1.15 ? (kindOf < .5 ? vec3(.42, .04, .07) : vec3(.45, .07, .2)) * (.6 + .6 * petal) : mix(vec3(.02, .035, .012), vec3(.08, .11, .03), petal); }
  else if (what == post) colour = own > .1 ? vec3(.11, .09, .07) * (.6 + .8 * rough) : vec3(.035);
  else if (what == board) { colour = kindOf < .5 ? vec3(.04) : vec3(.12, .06, .04); glow = (is(NEON) ? neonTint(kindOf * 5.) + .06 : vec3(1, .8, .55) * .6) * (.3 + 1.2 * rough) * step(.4, fract(at.z / 3.7)) * lamps; }
  else if (what == pane || what == shop) {
    colour = vec3(.02); shine = 1.; seen.facing = vec3(-side, .012 * (rough - .5), .02 * (own - .5));
    vec3 lamp = own < .08 ? vec3(.75, .9, 1) : mix(vec3(1, .5, .19), vec3(1, .74, .44), fract(own * 7.));
    if (is(NEON) && fract(own * 5.) > .5) lamp = neonTint(own * 7.) + .08;
    float inner = (.3 + .7 * smoothstep(.4, 2.6, seen.on.y)) * (.45 + .8 * fine) * (.4 + 1.2 * rough);
    if (what == shop) glow = lamp * inner * (1.5 * lamps + .05);
    else if (own < .5) glow = lamp * inner * lamps * (.25 + 1.8 * own);
  } else if (what == bulb) glow = vec3(1, .68, .36) * 50. * lamps;
  else if (what == body) {
    colour = own < .3 ? vec3(.02) : own < .55 ? vec3(.45) : own < .75 ? vec3(.12, .13, .14) : own < .85 ? vec3(.11, .014, .014) : own < .93 ? vec3(.03, .036, .05) : vec3(.5, .3, .05);
    if (seen.on.y > .5) colour = vec3(.012);
    shine = seen.on.y > 1.5 ? 0. : seen.on.y > .5 ? 1. : .6;
    glow = (seen.on.x > 0. ? vec3(1, .93, .8) * 45. * seen.on.x : vec3(1, .05, .02) * -9. * seen.on.x) * lamps;
  }
#if TREES
  else if (what == leaf) {
    vec3 green = hue > .5 ? vec3(.26, .12, .03) : vec3(.048, .056, .021); colour = mix(green * .5, green, own) * seen.on.x;
    if (SNOW == 1) colour = seen.on.y > .5 ? vec3(.7) : vec3(.1, .08, .07);
    // Leaves let light through.
    else glow = colour * vec3(1, 1.15, .5) * direct * .07 * seen.on.x;
    // Chains of lamps hang in some.
    if (NIGHT == 1 && (SNOW == 1 || is(PARIS)) && chance(floor(at * 5.) + 4000.) > .975) glow = vec3(1, .66, .33) * 14. * lamps;
  }
#endif
#if KIND == NEON
  else if (what == sign_) {
    vec3 tint = neonTint(own * 17.); float ink = strokes(seen.on, own), tube = smoothstep(.1, .05, seen.facing.x);
    glow = fract(own * 29.) < .45 ? mix(tint * 1.2 + .05, vec3(1.9), ink * .7) * (.5 + .7 * rough) : tint * .05 + (tint * 5. + .25) * max(ink, tube);
    colour = vec3(.03); seen.facing = vec3(0, 0, 1);
  }
#endif
  else if (what == ground) {
    float off = abs(at.x), kerb = wide - walk, soft = smoothstep(60., 8., seen.far), damp = wet;
    vec2 jitter = vec2(chance(vec3(at.xz * 977., turn)), chance(vec3(at.zx * 1277., turn + 5.))) - .5, tilt = vec2(fine - .5, fract(fine * 7.) - .5) * .1;
#if KIND == VILLAGE
    vec2 stones = at.xz * 6.5 + .5 * (rough - .5), cell = floor(stones), way = vec2(0); float near = 9., tint = 0.;
    for (int n = 0; n < 9; n++) {
      vec2 c = cell + vec2(n % 3 - 1, n / 3 - 1); float r = chance(c + 999.); vec2 d = stones - c - .3 - .4 * vec2(r, fract(r * 57.));
      float size = max(abs(d.x), abs(d.y)) * .6 + length(d) * .5;
      if (size < near) { near = size; tint = fract(r * 91.); way = d; }
    }
    float stone = smoothstep(.62, .42, near);
    colour = mix(vec3(.09, .075, .06), mix(vec3(.17, .15, .13), vec3(.28, .25, .215), tint), stone) * (.5 + rough) * (.85 + .3 * fine);
    tilt = way * .5 * soft; damp += .1 * stone;
#else
    if (off < kerb) {
      colour = vec3(.066, .064, .063) * (.6 + .4 * fine + .4 * rough);
      if (off < .07 && at.z < -14. && fract(at.z / 9.) < .4) colour = mix(colour, vec3(.5), .6);
    } else {
      vec2 slab = vec2(at.x / .6, at.z / .45 + .5 * floor(at.x / .6)), edge = abs(fract(slab) - .5);
      colour = vec3(.27, .255, .235) * (.45 + .25 * fine + .7 * rough + .14 * chance(floor(slab) + 3000.));
      colour *= 1. - .28 * soft * smoothstep(.45, .49, max(edge.x, edge.y));
      if (off < kerb + .28) colour = off < kerb + .03 ? vec3(.14) : vec3(.34, .33, .31);
    }
#endif
    if (SNOW == 1) {
      float trodden = off < kerb ? .3 + .35 * smoothstep(.25, .6, abs(fract(off / 1.7) - .5) * 2.) : .75, cover = smoothstep(.68, .34, rough + .2 * fine + .4 - trodden * .95);
      colour = mix(vec3(.2, .19, .19) * (.7 + .6 * fine), vec3(.72, .74, .78) * (.7 + .3 * fine), cover); damp *= 1. - cover;
    }
    // Puddles lie where the ground is low, the rest only shines.
    float pool = smoothstep(.47, .55, clouds(at.xz * vec2(.5, .3) + seed + 7., 4)) * damp;
    colour *= 1. - .5 * damp; shine = damp * mix(.5, 1., pool);
    tilt = mix(tilt + jitter * .1, jitter * .02, pool); seen.facing = normalize(vec3(tilt.x, 1, tilt.y));
  }
  if (SNOW == 1 && seen.facing.y > .45 && what != ground && what != leaf) colour = vec3(.8);
}

// ---- a tower of iron, far away ----

#if KIND == PARIS
vec4 tower(vec3 to) {
  vec2 at = to.xy / -to.z * 850. + vec2(-12, 4); float x = abs(at.x), y = at.y;
  if (to.z > 0. || y < 0. || y > 326.) return vec4(0);
  float outer = 60. * exp(-y / 88.) + 2.2, inner = outer - 25. * exp(-y / 120.), arch = length(vec2(x, y - 2.)), solid = 0.;
  if (x < outer && (x > inner || y > 172.)) solid = .72 + .28 * step(.6, max(abs(fract((x + y * .9) / 11.) - .5), abs(fract((x - y * .9) / 11.) - .5)) * 2.);
  if ((y > 50. && y < 60. && x < outer + 3.) || (y > 112. && y < 119. && x < outer + 2.5) || (y > 273. && y < 281. && x < 8.)) solid = 1.;
  if (y < 52. && x < inner && arch > 37. && arch < 42.) solid = .8;
  if (y > 300.) solid = x < .9 ? 1. : 0.;
  vec3 colour = vec3(.2, .15, .11) * (direct * .2 * smoothstep(-.85, -.4, sun.z) + above * 1.5 + around * .6);
  // Lamps within it shine upwards.
  float spots = .55 + .5 * smoothstep(.3, 1., fract(y / 28.)) + .9 * step(.93, chance(floor(at / 3.) + 5000.));
  if (lamps > .5) colour += vec3(1, .56, .17) * 1.5 * spots;
  return vec4(mix(colour, veil, NIGHT == 1 ? 0. : .22), solid);
}
#endif

Seen trace(vec3 from, vec3 to) {
  Seen seen = Seen(1e5, -to, -1., 0., vec2(0));
  House house; vec2 hit = blocks(from, to, house);
  if (hit.x > 0. && hit.x < 900.) {
    if (hit.y < .5) seen = front(from, to, house);
    else seen = Seen(hit.x, hit.y > 1.5 ? vec3(0, 1, 0) : vec3(0, 0, -sign(to.z)), wall, 0., vec2(0));
  }
  if (to.y < 0. && from.y / -to.y < seen.far) seen = Seen(from.y / -to.y, vec3(0, 1, 0), ground, 0., vec2(0));
  if (traffic > 0.) cars(from, to, seen);
#if KIND == NEON
  signs(from, to, seen);
#endif
  if (!is(NEON)) bulbs(from, to, seen);
#if TREES
  leaves(from, to, seen);
#endif
  return seen;
}

vec4 shade(vec3 ray) {
  float c = cos(bend), s = sin(bend);
  mat3 into = mat3(c, 0, s, 0, 1, 0, -s, 0, c);
  vec3 from = vec3(aside, eyes, 0), to = into * ray, sum = vec3(0), left = vec3(1), heaven; float first = 0.;
  sun = into * normalize(vec3(sunX, sunY, -.35 - ahead));
  if (NIGHT == 1) {
    vec3 glow = is(NEON) ? mix(mix(neonTint(.1), neonTint(.6), .35), vec3(.3, .36, .7), .4) * .15 : vec3(.062, .053, .07);
    above = vec3(.008, .012, .026); around = above + glow; direct = vec3(0);
    heaven = above + glow * exp(-max(ray.y, 0.) * 3.5); veil = around;
  } else {
    direct = sunlight(sun);
    for (int i = 0; i < 4; i++) {
      vec3 seen = sky(i == 0 ? vec3(0, 1, 0) : i == 1 ? normalize(vec3(-sun.x, .25, -sun.z)) : i == 2 ? normalize(vec3(to.x, .05, to.z)) : to, sun, 1. + haze);
      // Cameras take the green out of a late sky, and much of its yellow.
      float late = smoothstep(.4, .05, sunY);
      if (i > 0) seen = mix(seen, vec3(dot(seen, vec3(.3, .5, .2))), .22 * late) * mix(vec3(1), vec3(1.08, .95, 1.05), late);
      if (i == 0) above = seen; else if (i == 1) around = seen; else if (i == 2) veil = seen; else heaven = seen;
    }
    around = mix(around, veil, .16) * (1. + smoothstep(.4, .05, sunY));
    float cover = clouds(to.xz / (abs(to.y) + .15) * 1.1 + seed * 3.1, 7);
    heaven = mix(heaven, around * 1.15 + direct * .035, smoothstep(.46, .72, cover) * smoothstep(0., .15, to.y) * .8);
  }
  for (int bounce = 0; bounce < 2; bounce++) {
    Seen seen = trace(from, to);
    if (bounce == 0) first = min(seen.far, 5000.);
    else heaven = mix(around, above, smoothstep(0., .7, to.y));
    if (seen.far > 9e4) {
#if KIND == PARIS
      vec4 far = tower(to); heaven = mix(heaven, far.rgb, far.a);
#endif
      sum += left * heaven;
      break;
    }
    vec3 at = from + to * seen.far, colour, glow; float shine;
    made(at, to, seen, colour, glow, shine);
    float mirror = shine * (.04 + .96 * pow(1. - clamp(-dot(to, seen.facing), 0., 1.), 5.));
    vec3 air = 1. - exp(-seen.far * (.0007 + .004 * haze) * vec3(.85, .95, 1));
    // A mirrored lamp on rough ground is a shimmer, not a spark.
    if (bounce == 1) glow = min(glow, is(NEON) ? 3. : 2.);
    sum += left * ((glow + lit(colour, seen.facing, at)) * (1. - mirror) * (1. - air) + veil * air);
    left *= mirror * (1. - air);
    if (mirror < .015) break;
    from = at + seen.facing * .03; to = reflect(to, seen.facing);
    if (seen.what == ground) to.y = abs(to.y);
  }
  return vec4(min(sum, vec3(60)), first);
}
