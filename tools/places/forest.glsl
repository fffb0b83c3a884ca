// Woods with a path or a clearing in the middle: trunks, sheets of leaves behind each other, and light that falls through gaps.
uniform float seed, sunX, sunY;
uniform float season; // 0 summer, 1 autumn, 2 winter
uniform float pines; // 0 for beeches, 1 for pines
uniform float clearing; // how many metres it reaches
uniform float jungle; // 1 for palms and large leaves
uniform float mist, gaps; // haze for each metre; how much of the sun the leaves let through
uniform float moon, fire; // 1 by night; how strong a fire is that burns on the ground in the middle

vec3 sun, beam, above;

float pathAt(float far) { return 1.4 * sin(far * .09 + seed * 2.) * smoothstep(3., 20., far); }
float besidePath(vec3 at) { return abs(at.x - pathAt(-at.z)); }
// Where nothing tall grows: on the path, and in a clearing around it.
float beside(vec3 at) { return min(besidePath(at), max(0., length(at.xz - vec2(0, -8)) - clearing)); }

// How much of the sun gets to a place. It's the same all along a beam.
float open(vec3 at) {
  vec3 side = normalize(cross(sun, vec3(0, 1, 0)));
  vec2 across = vec2(dot(at, side), dot(at, cross(side, sun)));
  return smoothstep(.5, .62, clouds(across * .55 + seed * 7., 3) + .03 + gaps);
}

const vec3 hearth = vec3(0, .8, -5);
vec3 fireLight(vec3 at, vec3 facing) {
  vec3 to = hearth - at; float far = length(to);
  return fire * vec3(1, .5, .2) * (.35 + .75 * max(0., dot(facing, to / far))) / (14. + far * far) * 26.;
}

vec3 lit(vec3 colour, vec3 facing, vec3 at, float sunny) {
  vec3 round = above * mix(vec3(.8, 1, .62), vec3(1), max(moon, season * .5)) * (.3 + .22 * facing.y);
  return colour * (beam * max(0., dot(facing, sun)) * sunny + round + fireLight(at, facing));
}

// The nearest trunk along a ray: how far away, where its middle is, and how thick it is.
vec4 trunk(vec3 from, vec3 ray, float most) {
  const float size = 2.6;
  vec2 o = from.xz, d = ray.xz, cell = floor(o / size), way = sign(d), next = ((cell + max(way, 0.)) * size - o) / d, step = size / abs(d);
  for (int i = 0; i < 60; i++) {
    vec3 own = vec3(cell, seed); float luck = chance(own);
    if (luck < .55) {
      vec2 middle = (cell + .5 + .5 * (vec2(chance(own + 3.), chance(own + 5.)) - .5)) * size;
      float thick = mix(.07, .3, pow(chance(own + 7.), 1.7 + jungle));
      bool isFree = beside(vec3(middle.x, 0, middle.y)) > 1.7 + thick && -middle.y > 6. + 3. * luck;
      if (isFree) {
        vec2 lean = .09 * (vec2(chance(own + 11.), chance(own + 13.)) - .5);
        vec2 p = o - lean * from.y - middle, v = d - lean * ray.y; float a = dot(v, v), b = dot(p, v), r = thick;
        for (int j = 0; j < 2; j++) {
          float root = b * b - a * (dot(p, p) - r * r);
          if (root < 0.) break;
          float far = (-b - sqrt(root)) / a, up = from.y + ray.y * far;
          if (j == 1 && far > .02 && far < most) return vec4(far, middle + lean * up, r);
          r = thick * (1. - .022 * up + .7 * exp(-max(up, 0.) * 3.5));
        }
      }
    }
    if (min(next.x, next.y) > most) break;
    if (next.x < next.y) { next.x += step.x; cell.x += way.x; } else { next.y += step.y; cell.y += way.y; }
  }
  return vec4(-1);
}

vec3 bark(vec3 at, vec4 hit) {
  vec3 away = vec3(at.x - hit.y, 0, at.z - hit.z) / hit.w; float own = chance(floor(hit.yz * 3.));
  vec2 skin = vec2(atan(away.x, away.z) * hit.w, at.y);
  float rough = clouds(skin * mix(vec2(22, 5), vec2(26, 9), pines) + own * 50., 4);
  vec3 side = vec3(away.z, 0, -away.x);
  vec3 facing = normalize(away + side * (rough - .45) * 1.6);
  vec3 colour = mix(mix(vec3(.07, .06, .045), vec3(.2, .18, .145), rough), mix(vec3(.05, .035, .026), vec3(.2, .12, .075), rough), pines);
  colour = mix(colour, vec3(.05, .075, .018), smoothstep(.35, .6, clouds(skin * 5. + own * 9., 3) + .3 * exp(-at.y) - .12) * (1. - season * .35));
  if (season > 1.5) colour = mix(colour, vec3(.8), smoothstep(.5, .62, clouds(skin * vec2(9, 3) + own, 4) + .25 * away.x - .05) * .9);
  return lit(colour * (.55 + .8 * rough), facing, at, open(at));
}

vec3 tintOf(float own, float tree) {
  if (moon > .5) return mix(vec3(.035, .045, .035), vec3(.065, .075, .06), own);
  vec3 green = mix(vec3(.035, .068, .017), vec3(.078, .108, .026), own);
  // In a low sun, leaves are golden rather than green.
  green = mix(green, vec3(.105, .078, .03), .32 * smoothstep(.3, .1, sun.y) * (1. - moon));
  if (season < .5) return mix(green, vec3(.035, .06, .02), max(pines * .7, jungle * .6));
  vec3 gold = mix(vec3(.3, .16, .018), vec3(.28, .085, .012), own), red = mix(vec3(.2, .035, .012), vec3(.26, .07, .012), own);
  return mix(mix(gold, red, smoothstep(.6, .75, tree)), green * 1.4, smoothstep(.3, .18, tree));
}

// One sheet of leaves: which way the leaf at a place faces, and its own number; none where that is negative.
vec4 leaf(vec2 at, float sheet, float density) {
  vec2 corner = floor(at - .5);
  for (int i = 0; i < 4; i++) {
    vec3 cell = vec3(corner + vec2(i & 1, i >> 1), sheet);
    if (chance(cell) > density) continue;
    float a = 6.28 * chance(cell + 3.), own = chance(cell + 5.), tilt = chance(cell + 7.);
    vec2 off = at - cell.xy - .5 - .7 * (vec2(own, chance(cell + 9.)) - .5);
    off = mat2(cos(a), sin(a), -sin(a), cos(a)) * off;
    if (abs(off.y) < (.1 + .26 * tilt) * (1. - 3.2 * off.x * off.x)) return vec4(normalize(vec3(tilt - .5, .35 + own, chance(cell + 11.) - .3)), own);
  }
  return vec4(-1);
}

// A palm or a tree fern: leaves that bend down from one point, each a comb.
vec4 palm(vec3 at, float sheet) {
  const float size = 2.2;
  float cell = floor(at.x / size); vec3 own = vec3(cell, sheet, seed); float tall = .6 + 6. * pow(chance(own), 1.6), reach = 1. + .3 * chance(own + 1.);
  vec2 off = at.xy - vec2((cell + .5) * size, tall);
  if (chance(own + 2.) > .8 || beside(vec3((cell + .5) * size, 0, at.z)) < 1.9) return vec4(-1);
  off.y += .45 * dot(off, off) - .2 * abs(off.x);
  float far = length(off), count = 9. + floor(5. * chance(own + 3.)), turn = atan(off.y, off.x) * count / 6.2832 + chance(own + 4.), part = fract(turn) - .5;
  float aside = abs(part) * far * 6.2832 / count, wide = .2 * pow(max(0., sin(pi * min(1., far / reach))), .7);
  if (far > reach || aside > wide || sin((far + aside * .9) * 85.) < -.35 && aside > .012) return vec4(-1);
  float luck = chance(vec3(floor(turn), own.xy));
  return vec4(normalize(vec3(part, .5 + luck, .5 * luck)), luck);
}

float foliage(vec3 at) {
  float clump = clouds(at * vec3(.5, .7, .5) + seed * 5., 2) + .06, aside = beside(at);
  float crown = smoothstep(2.5, 7., at.y + 9. * (clump - .42) + .25 * min(aside, 6.) - 1.5 - 5. * pines) * smoothstep(.36, .46, clump + .02 * min(aside, 4.));
  float tall = (.25 + 2.6 * hills(at.xz * .45 + seed).x) * smoothstep(1.2, 5.5, aside) + .12;
  return max(crown, .8 * smoothstep(tall, tall * .5, at.y) * smoothstep(.9, 1.8, aside));
}

vec3 leafLight(vec3 colour, vec3 facing, vec3 at, vec3 ray) {
  float sunny = open(at), across = dot(facing, sun);
  // What shines through a leaf is yellower than what it throws back.
  vec3 through = colour * vec3(1.15, 1.1, .55);
  float deep = smoothstep(.3, .6, clouds(at * 1.9 + seed, 3) + .1);
  vec3 seen = lit(colour * (.25 + .75 * deep), facing, at, sunny) + beam * sunny * deep * through * abs(across) * (.3 + .7 * max(0., dot(ray, sun)));
  return seen + above * .03 * pow(1. - abs(dot(ray, facing)), 3.);
}

vec3 ground(vec3 at) {
  float far = -at.z, rough = clouds(at.xz * 3., 5), way = smoothstep(1.5, .5, besidePath(at) + .9 * (rough - .45));
  vec2 slope = (vec2(clouds(at.xz * 4., 4), clouds(at.xz * 4. + 31., 4)) - .45) * 1.6;
  vec3 facing = normalize(vec3(slope.x, 1, slope.y));
  vec4 one = leaf(turned * at.xz * 13., 1., .6), two = leaf(at.zx * 17. + 7., 2., .75);
  if (one.w < 0.) one = two;
  vec3 soil = mix(vec3(.045, .032, .02), vec3(.13, .095, .06), rough), fallen = mix(vec3(.1, .062, .03), vec3(.24, .15, .07), max(one.w, 0.));
  if (season > .5) fallen = mix(fallen, tintOf(max(one.w, 0.), .3 + .5 * one.w), .75);
  vec3 colour = mix(soil, fallen, (one.w < 0. ? 0. : 1.) * (1. - .5 * way));
  float green = smoothstep(.4, .55, clouds(at.xz * .8 + seed, 4) + (beside(at) < .1 ? .15 : 0.) + .1 * jungle) * (1. - way) * (1. - season * .7);
  colour = mix(colour, vec3(.05, .074, .02) * (.6 + rough), max(0., green) * (1. - moon));
  if (one.w >= 0.) facing = normalize(facing + one.xyz * .35);
  if (season > 1.5) {
    colour = vec3(.78, .8, .84) * (.9 + .2 * rough);
    vec2 soft = (vec2(clouds(at.xz * 1.3, 3), clouds(at.xz * 1.3 + 31., 3)) - .42) * (1.2 + way);
    facing = normalize(vec3(soft.x, 1, soft.y));
  }
  float sunny = open(at);
  if (sunny > 0. && trunk(at + vec3(0, .05, 0), sun, 40.).x > 0.) sunny = 0.;
  return lit(colour, facing, at, sunny);
}

// Young spruces with snow on each bough. Light and whether there is one.
vec4 spruce(vec3 at, float sheet) {
  const float size = 3.4;
  float cell = floor(at.x / size); vec3 own = vec3(cell, sheet, seed); float tall = 2. + 9. * chance(own) * chance(own + 1.);
  float middle = (cell + .5 + .3 * (chance(own + 2.) - .5)) * size, off = at.x - middle, side = abs(off);
  if (chance(own + 4.) > .62 || at.y > tall || beside(vec3(middle, 0, at.z)) < 2.2 + .1 * tall) return vec4(-1);
  float rough = clouds(at.xy * 7. + cell * 9., 4) - .45, row = (at.y + side * .55 + rough * .25) / (.2 + .028 * tall), part = fract(row);
  float wide = min(1.5, .26 * tall) * (1. - at.y / tall) * (.6 + .6 * chance(vec3(floor(row), cell, off > 0. ? 1. : 2.)));
  if (side > wide * (1.1 - .6 * part) + rough * .3) return vec4(-1);
  float white = smoothstep(.3, .48, part + rough * 1.1);
  vec3 facing = normalize(vec3(off / (wide + .1) * .7, mix(-.2, .9, white), .7));
  return vec4(lit(mix(vec3(.02, .032, .018), vec3(.8, .82, .86), white), facing, at, .3 + .7 * open(at)), 1);
}

// Crowns with snow on the upper side of each branch.
vec4 snowyCrown(vec3 at, float sheet) {
  float density = foliage(at) * .8;
  if (density < .03 || at.y < 2.) return vec4(-1);
  vec4 one = leaf(at.xy * vec2(5, 9), sheet, density);
  if (one.w < 0.) return one;
  float white = smoothstep(-.02, .05, clouds(at * 3., 3) - clouds(at * 3. + vec3(0, .6, 0), 3) + .06 * (one.w - .2));
  return vec4(lit(mix(vec3(.03, .036, .024), vec3(.8, .82, .86), white), vec3(one.x * .5, .8, .4), at, .25 + .75 * open(at)), 1);
}

vec3 heaven(vec3 ray) {
  if (moon > .5) {
    vec3 dark = mix(vec3(.09, .14, .25), vec3(.04, .07, .14), smoothstep(0., .5, ray.y));
    return dark + vec3(.08, .11, .16) * pow(max(0., dot(ray, sun)), 12.) + 9. * moonAt(ray, sun, .016);
  }
  vec3 seen = sky(ray, sun, 1.6);
  // Beside shade, the sky is far too bright for a camera.
  float bright = mix(.9, season > 1.5 ? 1. : 2.2, smoothstep(.1, .4, sun.y));
  return mix(seen, vec3(dot(seen, vec3(.33))) * 1.15, .35) * bright + sunlight(sun) * 8. * smoothstep(.9995, .9999, dot(ray, sun));
}

// Beams are seen in the haze.
vec3 hazed(vec3 seen, vec3 ray, float far) {
  float mu = dot(ray, sun), g = .62, low = smoothstep(.3, .1, sun.y);
  float glow = .06 + .5 * low * pow(max(0., mu), 24.) + .09 * (1. - g * g) / pow(1. + g * g - 2. * g * mu, 1.5);
  // Towards the sun one looks along its beams, which would be one black spot.
  float least = .3 * smoothstep(.93, .99, mu), left = 1., deep = far / 13., jitter = chance(vec3(ray.xy * 4000., turn));
  vec3 airy = season < .5 && moon < .5 && mist < .01 ? vec3(.24, .29, .17) : vec3(.28), haze = vec3(0);
  for (int i = 0; i < 13; i++) {
    vec3 at = vec3(0, eyes, 0) + ray * (float(i) + jitter) * deep;
    float thick = 1. - exp(-mist * deep * (.55 + .9 * exp(-max(at.y, 0.) * .35)));
    haze += left * thick * (beam * glow * max(open(at), least) + above * airy + fireLight(at, vec3(0)) * .3);
    left *= 1. - thick;
  }
  return seen * left + haze;
}

vec4 shade(vec3 ray) {
  sun = normalize(vec3(sunX, sunY, -1));
  beam = moon > .5 ? vec3(.42, .6, .95) * .6 : sunlight(sun) * .32 ;
  if (moon < .5) beam = mix(beam, beam.r * vec3(1.15, .6, .22), smoothstep(.3, .1, sun.y));
  above = moon > .5 ? vec3(.08, .12, .2) : mix(vec3(.22, .34, .42), vec3(.34, .6, 1.05), smoothstep(.08, .7, sun.y));
  // A camera takes most of the blue out of the shade.
  float day = smoothstep(.1, .3, sun.y), grey = mix(.2, season > 1.5 ? .5 : .8, day);
  if (moon < .5) above = mix(above, vec3(.35, .34, .32) * (above.r + above.g + above.b), grey) * mix(.8, 1., day);
  vec3 from = vec3(0, eyes, 0);
  float far = ray.y < 0. ? eyes / -ray.y : 400., most = 95.;
  vec4 wood = trunk(from, ray, min(far, most));
  if (wood.x > 0.) far = wood.x;
  vec3 seen = vec3(-1);
  for (int i = 0; i < 34; i++) {
    float own = 5. * pow(1.09, float(i)) * (1. + .08 * (hills(ray.xy * 9. + float(i) * 3.).x - .5));
    float away = own / -ray.z;
    if (away > min(far, most)) break;
    vec3 at = from + ray * away; float sheet = float(i) + seed * 50.;
    if (season > 1.5) {
      vec4 tree = spruce(at, sheet);
      if (tree.w < 0.) tree = snowyCrown(at, sheet);
      if (tree.w > 0.) { seen = tree.rgb; far = away; break; }
      continue;
    }
    vec4 one = jungle > .5 ? palm(at, sheet) : vec4(-1);
    if (one.w < 0.) {
      float density = foliage(at);
      if (density < .03) continue;
      float size = (jungle > .5 && i % 3 > 0 ? 6.5 : mix(17., 20., pines)) / (1. + own * .012);
      one = leaf(at.xy * size, sheet, density);
    }
    if (one.w < 0.) continue;
    vec3 colour = tintOf(one.w, hills(at.xz * .2 + seed * 3.).x + .2 * (one.w - .5));
    seen = leafLight(colour, one.xyz, at, ray); far = away; break;
  }
  if (seen.x < 0.) {
    vec3 at = from + ray * far;
    if (wood.x > 0. && far == wood.x) seen = bark(at, wood);
    else if (ray.y < 0. && far < most) seen = ground(at);
    else {
      float edge = .1 + .16 * clouds(ray.xy * 7. + seed, 4);
      vec3 woods = lit(season > 1.5 ? vec3(.3) : tintOf(.5, .5), vec3(0, .5, .8), from + ray * 90., .35);
      seen = mix(woods, heaven(ray), smoothstep(edge, edge + .12, ray.y)); far = most;
    }
  }
  return vec4(hazed(seen, ray, min(far, most)), far);
}
