// A tiny world on a table: hills, houses, trees and boats of clay, with clouds of wool on threads. All is as large as a toy beside a head.
// WORLD is 0 for summer, 1 for a winter's night, 2 for blossoms, 3 for the sea. PART is 0 for what stands behind people, 1 for a
// strip of toys before them, and 2 for the same strip in plain white, which tells what it covers.
uniform float seed;

#if PART == 0
const float cell = .72, last = 11.;
#else
const float cell = .27, last = 3.6;
#endif
const int none = 0, soil = 1, wall = 2, roof = 3, wood = 4, crown = 5, wool = 6, lamp = 7, cloth = 8, thread = 9;
const float sea = .62;

struct Met { float far; int of; };
void join(inout Met met, float far, int of) { if (far < met.far) met = Met(far, of); }

float ball(vec3 at, vec3 size) { float k = length(at / size); return k * (k - 1.) / length(at / (size * size)); }
float brick(vec3 at, vec3 size, float edge) { vec3 q = abs(at) - size + edge; return length(max(q, 0.)) + min(max(q.x, max(q.y, q.z)), 0.) - edge; }
float pole(vec3 at, float high, float size) { vec2 q = vec2(length(at.xz) - size, abs(at.y - high * .5) - high * .5);
  return length(max(q, 0.)) + min(max(q.x, q.y), 0.); }
float cone(vec3 at, float high, float size) { return max(dot(vec2(length(at.xz), at.y - high), normalize(vec2(high, size))), -at.y) - .02 * cell; }

float land(vec2 at) {
#if PART == 0
  float own = .02 + .17 * max(0., -at.y - 3.3) + .55 * hills(at * .42 + seed * 9.).x * smoothstep(-3., -6., at.y)
    + .07 * at.x * at.x * smoothstep(-3., -6., at.y);
  return own - 3. * max(0., -at.y - 9.6);
#else
  return .55 + .12 * hills(vec2(at.x * 1.7 + seed * 5., 3.)).x + .12 * at.x * at.x - 3. * max(0., -at.y - 2.95);
#endif
}
bool isWet(vec2 at) { return WORLD == 3 && PART == 0 && at.y < -4.7 - .25 * sin(at.x * 1.3) && land(at) < sea + .12 * -at.y - .45; }

// What stands in a cell: its kind by chance, its foot, and the way it is turned.
struct Thing { float kind; vec3 foot; float turned; };
Thing thingIn(vec2 own) {
  vec2 at = (own + .5 + .2 * (vec2(chance(own + 3.), chance(own + 7.)) - .5)) * cell;
  return Thing(chance(own + seed * 13.), vec3(at, land(at)).xzy, 1.4 * (chance(own + 21.) - .5));
}
const float houses = .3, trees = .8;

vec3 within(vec3 at, Thing own) {
  vec3 q = (at - own.foot) / cell; float c = cos(own.turned), s = sin(own.turned);
  return vec3(c * q.x - s * q.z, q.y, s * q.x + c * q.z);
}

void house(inout Met met, vec3 q, float kind) {
  float high = .17 + .12 * fract(kind * 37.);
  join(met, brick(q - vec3(0, high, 0), vec3(.19, high, .16), .02) * cell, wall);
  vec3 top = q - vec3(0, high * 2., 0);
  float slopes = dot(vec2(abs(top.x), top.y), normalize(vec2(.85, 1.))) - .165;
  join(met, (max(max(slopes, -top.y - .02), abs(top.z) - .2) - .012) * cell * .9, roof);
  join(met, brick(top - vec3(.1, .16, .05), vec3(.03, .09, .03), .008) * cell, wall);
}
void tree(inout Met met, vec3 q, float kind) {
  float tall = .75 + .5 * fract(kind * 53.);
  join(met, pole(q, .3 * tall, .028) * cell, wood);
  bool isFir = WORLD == 1 || (WORLD == 0 && fract(kind * 91.) < .4);
  if (isFir) join(met, min(cone(q - vec3(0, .14, 0), .36 * tall, .2), cone(q - vec3(0, .14 + .2 * tall, 0), .32 * tall, .15)) * cell * .9, crown);
  else join(met, min(ball(q - vec3(0, .42 * tall, 0), vec3(.17, .2 * tall, .17)), ball(q - vec3(.09, .33 * tall, .05), vec3(.12))) * cell, crown);
}
void boat(inout Met met, vec3 q) {
  join(met, max(ball(q - vec3(0, .09, 0), vec3(.27, .13, .11)), q.y - .1) * cell * .8, roof);
  join(met, pole(q, .55, .012) * cell, wood);
  vec3 s = q - vec3(.02, .14, 0);
  join(met, max(max(-s.x, dot(s.xy, normalize(vec2(1.7, 1.))) - .2), max(-s.y, abs(s.z) - .008)) * cell * .9, cloth);
}

// Hung on threads: clouds of wool, and a sun, a moon or balloons.
vec4 hungAt(int n) {
  // Each has a place of its own, seen from the camera: outside above, inside above, outside below.
  float side = n % 2 == 0 ? -1. : 1., own = chance(vec2(n, seed)), far = 5.2 + .7 * float(n / 2);
  vec2 at = n / 2 == 0 ? vec2(.245, .26) : n / 2 == 1 ? vec2(.14, .365) : vec2(.35, .14);
  at += .05 * (vec2(own, chance(vec2(n + 5, seed))) - .5) + (side < 0. ? vec2(-.02, .03) : vec2(0));
  return vec4(side * at.x * far, eyes + at.y * far, -far, .8 + .35 * own);
}
void hung(inout Met met, vec3 at) {
  for (int n = 0; n < 6; n++) {
    vec4 own = hungAt(n); vec3 q = at - own.xyz;
    join(met, max(length(q.xz) - .0035, -q.y), thread);
    q /= own.w;
    if (length(q) > .8) { join(met, (length(q) - .6) * own.w, wool); continue; }
    if (n == 1) {
      if (WORLD == 1) join(met, max(max(length(q.xy) - .26, .24 - length(q.xy - vec2(.12, .06))), abs(q.z) - .05) * own.w * .9, lamp);
      else join(met, max(length(q.xy) - .24, abs(q.z) - .04) * own.w - .02, lamp);
    } else if (WORLD == 2 && n != 2) {
      join(met, ball(q - vec3(0, .06, 0), vec3(.2, .23, .2)) * own.w, cloth);
      join(met, brick(q + vec3(0, .3, 0), vec3(.05, .04, .05), .01) * own.w, wood);
    } else if (WORLD == 1 && n > 2) {
      float a = atan(q.x, q.y), star = .1 + .028 * cos(5. * a);
      join(met, max(length(q.xy) - star, abs(q.z) - .03) * own.w * .8, lamp);
    } else {
      float soft = .022 * noise(at * 26.) + .03 * noise(at * 9.);
      float puffs = min(min(ball(q, vec3(.24, .17, .16)), ball(q - vec3(.22, -.05, 0), vec3(.17, .11, .13))), ball(q + vec3(.22, .06, 0), vec3(.18, .1, .13)));
      join(met, (puffs - soft) * own.w * .8, wool);
    }
  }
}

Met map(vec3 at) {
  Met met = Met((at.y - land(at.xz)) * .7, soil);
  vec2 own = floor(at.xz / cell);
  Thing thing = thingIn(own); vec3 q = within(at, thing);
  bool isLake = isWet(thing.foot.xz), isThere = thing.foot.z > -9.3 && (PART > 0 || abs(thing.foot.x) > .14 * -thing.foot.z);
  if (isThere && q.y < 1.4) {
    if (isLake) { if (thing.kind < .34) boat(met, q); }
    else if (thing.kind < houses) house(met, q, thing.kind);
    else if (thing.kind < trees) tree(met, q, thing.kind);
  }
#if PART == 0
  hung(met, at);
#endif
  return met;
}

// Things are only known in their own cell, so no step leaves it.
float border(vec3 at, vec3 ray) {
  vec2 in_ = fract(at.xz / cell), left = (step(0., ray.xz) - in_) / ray.xz;
  return min(left.x, left.y) * cell + .003;
}

float shadow(vec3 from, vec3 ray) {
  float lit = 1., far = .03;
  for (int i = 0; i < 26 && lit > .01 && far < 2.5; i++) {
    vec3 at = from + ray * far; float free = map(at).far;
    lit = min(lit, .5 + 5.5 * free / far); far += clamp(min(free, border(at, ray)), .012, .25);
  }
  lit = clamp(lit, 0., 1.); return lit * lit * (3. - 2. * lit);
}

vec3 slopeAt(vec3 at) {
  vec2 e = vec2(.004, -.004) * cell * 1.5;
  return normalize(e.xyy * map(at + e.xyy).far + e.yyx * map(at + e.yyx).far + e.yxy * map(at + e.yxy).far + e.xxx * map(at + e.xxx).far);
}

vec3 one(float own, vec3 a, vec3 b, vec3 c, vec3 d) { return own < .25 ? a : own < .5 ? b : own < .75 ? c : d; }

vec3 paper(vec3 ray) {
  float up = smoothstep(-.1, .42, ray.y);
  vec3 high = WORLD == 0 ? vec3(.22, .47, .62) : WORLD == 1 ? vec3(.025, .04, .13) : WORLD == 2 ? vec3(.8, .36, .36) : vec3(.25, .56, .58);
  vec3 low = WORLD == 0 ? vec3(.55, .72, .74) : WORLD == 1 ? vec3(.09, .11, .26) : WORLD == 2 ? vec3(.97, .7, .56) : vec3(.72, .8, .7);
  return mix(low, high, up) * (.97 + .06 * noise(ray * 400.)) * (1.06 - .5 * dot(ray.xy, ray.xy));
}

vec3 colourOf(int of, vec3 at, vec3 facing, out vec3 glow) {
  Thing thing = thingIn(floor(at.xz / cell)); vec3 q = within(at, thing); float own = fract(thing.kind * 71.); glow = vec3(0);
  if (of == soil) {
    if (isWet(at.xz)) return vec3(.05, .3, .38) * (.9 + .25 * sin(at.z * 16. + 2. * sin(at.x * 3.)));
    float felt = .85 + .3 * clouds(at * 30., 3);
    if (WORLD == 1) return vec3(.72, .76, .84) * felt;
    if (WORLD == 2) return mix(vec3(.4, .56, .3), vec3(.66, .66, .38), hills(at.xz * .6).x) * felt;
    if (WORLD == 3) return mix(vec3(.78, .62, .36), vec3(.36, .5, .2),
      smoothstep(.0, .3, hills(at.xz).x) * (PART == 0 ? smoothstep(-5.2, -6.2, at.z) : 1.)) * felt;
    return mix(vec3(.22, .42, .12), vec3(.46, .55, .17), hills(at.xz * .55 + 4.).x) * felt;
  }
  if (of == wall) {
    vec3 paint = one(own, vec3(.86, .8, .68), vec3(.85, .62, .36), vec3(.8, .82, .78), vec3(.78, .46, .38));
    // Windows and doors are pressed into the clay.
    vec2 face = abs(facing.x) > abs(facing.z) ? q.zy : q.xy;
    float pane = max(abs(abs(face.x) - .085) - .032, abs(face.y - .22) - .04), door = max(abs(face.x) - .035, face.y - .12);
    if (min(pane, door) < 0. && q.y < .3) {
      if (WORLD == 1 && pane < 0.) { glow = vec3(1.9, 1.05, .32); return vec3(.3, .2, .1); }
      return pane < 0. ? vec3(.12, .2, .26) : vec3(.3, .14, .07);
    }
    return paint;
  }
  if (of == roof) return WORLD == 1 && facing.y > .3 ? vec3(.78, .82, .9) :
    one(own, vec3(.68, .15, .08), vec3(.78, .32, .08), vec3(.14, .32, .42), vec3(.62, .12, .16));
  if (of == wood) return vec3(.32, .17, .08);
  if (of == crown) {
    if (WORLD == 1) return mix(vec3(.05, .17, .14), vec3(.75, .8, .88), smoothstep(.45, .8, facing.y + .5 * noise(at * 22.)));
    if (WORLD == 2) return one(own, vec3(.9, .42, .46), vec3(.94, .62, .6), vec3(.95, .82, .76), vec3(.86, .33, .36));
    return one(own, vec3(.1, .3, .12), vec3(.2, .42, .12), vec3(.08, .26, .17), vec3(.42, .48, .1));
  }
  if (of == lamp) { vec3 gold = WORLD == 2 ? vec3(.98, .42, .2) : vec3(.95, .62, .13); glow = WORLD == 1 ? gold * .75 : vec3(0); return gold; }
  if (of == cloth) {
    if (isWet(at.xz) || at.y < 1.9) return vec3(.9, .86, .76);
    return sin(atan(facing.x, facing.z) * 5.) > 0. ? vec3(.9, .86, .78)
      : one(chance(floor(at.xz)), vec3(.8, .22, .2), vec3(.2, .5, .55), vec3(.88, .5, .16), vec3(.6, .25, .4));
  }
  return vec3(.88, .88, .87);
}

vec4 shade(vec3 ray) {
  vec3 from = vec3(0, eyes, 0); float far = PART == 0 ? 2.6 : 1.6; Met met = Met(1., none);
  for (int i = 0; i < 150 && met.far > .0012 && far < last; i++) {
    vec3 at = from + ray * far; met = map(at);
    if (met.far > .0012) far += max(.001, min(met.far * .9, border(at, ray)));
  }
  // The camera of the views is set to somebody four metres away, who stands three away here.
  if (far >= last || met.far > .02) return PART == 0 ? vec4(paper(ray), 16.) : vec4(0, 0, 0, 3.7);
  float seen = far * 4. / 3.;
  if (PART == 2) return vec4(vec3(.6), seen);
  vec3 at = from + ray * far, facing = slopeAt(at), glow, colour = colourOf(met.of, at, facing, glow);
  // Fingers have left soft dents in the clay.
  vec3 dents = vec3(noise(at * 11. / cell), noise(at * 11. / cell + 30.), noise(at * 11. / cell + 60.)) - .5;
  facing = normalize(facing + dents * (met.of == wool ? .7 : .22));
  vec3 sun = normalize(vec3(.62, .75, .6));
  float lit = max(0., (dot(facing, sun) + .15) / 1.15) * shadow(at + facing * .012 * cell, sun), open = 1.;
  for (int i = 1; i < 5; i++) { float off = .07 * cell * float(i * i); open -= max(0., off - map(at + facing * off).far) / off * .2; }
  vec3 key = WORLD == 1 ? vec3(.6, .62, .82) : vec3(1.25, 1.12, .95), sky = WORLD == 1 ? vec3(.17, .21, .38) : vec3(.42, .47, .52);
  float sheen = .12 * pow(1. - max(0., -dot(facing, ray)), 3.);
  vec3 light = key * lit + sky * open * (.65 + .35 * facing.y) + vec3(.12, .09, .06) * open * max(0., -facing.y + .4);
  return vec4((colour + sheen) * light + glow, seen);
}
