// The poster world of the eighties, as a film would build it: a striped sun in the haze, mountains of chrome and wire, palms, and a
// floor of dark glass in which a grid glows.
uniform float seed, hue, sunX, sunSize, palms, heights;

struct Tints { vec3 top, middle, low, sun, sunLow, grid; };
Tints tints() {
  if (hue < 1.) return Tints(vec3(.012, .008, .055), vec3(.13, .022, .25), vec3(.62, .12, .24), vec3(1.9, .95, .16), vec3(1.5, .05, .36), vec3(1.2, .07, .85));
  if (hue < 2.) return Tints(vec3(.004, .012, .05), vec3(.012, .075, .24), vec3(.07, .26, .42), vec3(1.9, .8, 1.05), vec3(1.25, .07, .72), vec3(.03, .7, 1.2));
  if (hue < 3.) return Tints(vec3(.028, .01, .06), vec3(.27, .035, .13), vec3(.8, .2, .06), vec3(2., 1.15, .25), vec3(1.6, .15, .04), vec3(1.4, .34, .05));
  return Tints(vec3(.006, .005, .045), vec3(.065, .025, .31), vec3(.3, .08, .52), vec3(.4, 1.35, 1.7), vec3(.3, .1, 1.5), vec3(.5, .11, 1.4));
}

vec3 heaven(vec3 ray, vec3 sun, Tints own) {
  float up = max(0., ray.y);
  vec3 seen = mix(mix(own.low, own.middle, smoothstep(0., .2, up)), own.top, smoothstep(.12, .55, up));
  vec3 side = normalize(cross(sun, vec3(0, 1, 0)));
  vec2 at = vec2(dot(ray, side), dot(ray, cross(side, sun))) / sunSize;
  float off = length(at), band = (.3 - at.y) / 1.3;
  float streaks = clouds(vec2(ray.x * 2.2, ray.y * 17.) + seed * 7., 6);
  seen += (own.low * .35 + own.sunLow * .12) * smoothstep(.5, .8, streaks) * smoothstep(.03, .14, up) * smoothstep(.5, .2, up);
  seen += (stars(ray, .05) + stars(ray.zxy * 1.7, .25) * .4) * smoothstep(.12, .42, up) * step(1.1, off);
  float gap = band > 0. ? smoothstep(.02, -.02, fract(band * 6.5) - .1 - .42 * band) : 0.;
  vec3 disc = mix(own.sunLow, own.sun, smoothstep(-.75, .65, at.y)) * (.35 + .65 * smoothstep(.0, .09, up));
  seen = mix(seen, disc, smoothstep(1.006, .994, off) * (1. - gap));
  return seen + own.sunLow * (.2 * exp(-max(0., off - 1.) * 3.2) + .07 * exp(-off * .7));
}

const float mesh = 23.;
float corner(vec2 cell) {
  vec2 at = cell * mesh;
  float aside = smoothstep(50., 420., abs(at.x - sunX * 260.));
  return heights * (.12 + aside) * (18. + 190. * pow(hills(cell * .31 + seed * 17.).x, 1.6) + 46. * chance(cell + 500.)) * smoothstep(230., 420., -at.y);
}
// How high the mesh is, and its slopes.
vec3 range(vec2 at) {
  vec2 cell = floor(at / mesh), f = at / mesh - cell;
  float b = corner(cell + vec2(1, 0)), c = corner(cell + vec2(0, 1));
  if (f.x + f.y < 1.) { float a = corner(cell); return vec3(a + (b - a) * f.x + (c - a) * f.y, vec2(b - a, c - a) / mesh); }
  float d = corner(cell + 1.);
  return vec3(d + (c - d) * (1. - f.x) + (b - d) * (1. - f.y), vec2(d - c, d - b) / mesh);
}

// A line of light, never thinner than a pixel: then it is fainter.
float line(float off, float wide, float pixel) { float w = max(wide, pixel); return wide / w * smoothstep(w, w * .4, abs(off)); }

vec4 mountain(vec3 from, vec3 ray, vec3 sun, Tints own) {
  float far = 230.; bool isHit = false;
  for (int i = 0; i < 90 && far < 1100.; i++) {
    vec3 at = from + ray * far; float up = at.y - range(at.xz).x;
    if (up < .1) { isHit = true; break; }
    if (at.y > 260. * heights) break;
    far += max(up * .5, 1.5);
  }
  if (!isHit) return vec4(0);
  vec3 at = from + ray * far, here = range(at.xz), facing = normalize(vec3(-here.y, 1, -here.z));
  vec2 f = fract(at.xz / mesh);
  vec3 bounced = reflect(ray, facing); bounced.y = abs(bounced.y);
  float edge = min(min(min(f.x, 1. - f.x), min(f.y, 1. - f.y)), abs(f.x + f.y - 1.) * .7) * mesh;
  vec3 seen = heaven(bounced, sun, own) * (.1 + .55 * pow(1. - max(0., -dot(ray, facing)), 3.)) + own.middle * .12 * (.5 + .5 * facing.x);
  seen += own.grid * (1.3 * line(edge, .16, far * .0011) + .035 * exp(-edge / 1.2));
  return vec4(mix(seen, own.low * .7, 1. - exp(-far * .0005 - .5 * exp(-at.y / 14.))), 1);
}

// A palm before the light: how much of it covers a point, in metres from its foot.
float palm(vec2 at, float own) {
  float tall = 7.5 + 3. * chance(vec2(own, 3)), bend = (chance(vec2(own, 5)) - .5) * .035;
  float trunk = abs(at.x - bend * at.y * at.y) - .13 - .12 * exp(-at.y * 1.6) - .03 * fract(at.y * 5.);
  float cover = smoothstep(.03, -.03, trunk) * step(at.y, tall) * step(0., at.y);
  vec2 q = at - vec2(bend * tall * tall, tall);
  if (length(q) > 4.2) return cover;
  cover = max(cover, smoothstep(.34, .26, length(q + vec2(0, .1))));
  for (float i = 0.; i < 15.; i++) {
    float turn = 6.283 * (i + .6 * chance(vec2(own, i + 20.))) / 15., rise = .5 + 1.5 * chance(vec2(own, i + 50.));
    float reach = cos(turn) * 3.2 + .25 * sign(cos(turn)), along = q.x / reach;
    if (along < 0. || along > 1.) continue;
    float off = q.y - (rise * 1.9 * along - (rise + 1.5 + .8 * abs(sin(turn))) * along * along);
    float leaf = .85 * sqrt(along) * (1. - along * along * .85) * (off < 0. ? 1. : .4);
    float slit = fract((abs(q.x) + abs(off) * .55) * 5.5 + i * .37);
    cover = max(cover, max(smoothstep(.05, .02, abs(off)), smoothstep(leaf, leaf * .8, abs(off)) * smoothstep(.72, .6, slit + .35 * abs(off) / leaf)));
  }
  return cover;
}

vec3 world(vec3 from, vec3 ray, vec3 sun, Tints own) {
  vec3 seen = heaven(ray, sun, own);
  vec4 land = mountain(from, ray, sun, own);
  seen = mix(seen, land.rgb, land.a);
  for (float i = palms; i > 0.; i--) {
    float away = 9. + 7.5 * i, side = mod(i, 2.) * 2. - 1.;
    float far = (away + from.z) / -ray.z; if (far < 0.) continue;
    vec2 at = (from + ray * far).xy - vec2(side * (5.6 + 2.4 * chance(vec2(i, seed))), 0);
    if (abs(at.x) > 5. || at.y > 15.) continue;
    vec3 dark = own.middle * .1 + own.grid * .035 * exp(-max(0., at.y) * .3) + own.sunLow * .02;
    seen = mix(seen, mix(dark, own.low * .5, 1. - exp(-far * .006)), palm(at, i + seed * 10.));
  }
  return seen;
}

vec4 shade(vec3 ray) {
  Tints own = tints();
  vec3 sun = normalize(vec3(sunX, sunSize * .8, -1)), from = vec3(0, eyes, 0);
  if (ray.y > -.0005) return vec4(world(from, ray, sun, own), 900);
  float far = eyes / -ray.y; vec3 at = from + ray * far;
  // Dark glass, a little worn and a little wet.
  float worn = clouds(at.xz * 1.7 + seed, 6), rough = (.014 + .03 * smoothstep(.4, .7, worn)) * min(1., 14. / far + .15);
  vec2 slope = (vec2(clouds(at.xz * 5., 4), clouds(at.xz * 5. + 31., 4)) - .47) * .035 * min(1., 12. / far);
  vec2 grain = vec2(chance(vec3(at.xz * 900., turn)), chance(vec3(at.zx * 900., turn + 9.))) - .5;
  vec3 facing = normalize(vec3(slope.x + grain.x * rough * 1.5, 1, slope.y + grain.y * rough * 5.)), to = reflect(ray, facing);
  to.y = max(.001, to.y);
  float shine = .1 + .7 * pow(1. - clamp(-dot(ray, facing), 0., 1.), 4.);
  vec3 seen = own.middle * .035 + world(at, to, sun, own) * shine * (.75 + .5 * (1. - worn));
  vec2 off = abs(fract(at.xz / 1.7 + vec2(0, .2)) - .5) * 1.7;
  float pixel = far / 900.;
  float lit = max(line(off.x, .016, pixel), line(off.y, .016, pixel * far / eyes));
  float glow = (exp(-off.x / .07) + exp(-off.y / .07) * min(1., 12. / far)) * .07 + (exp(-off.x / .4) + exp(-off.y / .4)) * .018;
  seen += own.grid * (1.5 * lit + glow * (.6 + .8 * worn)) + own.grid.gbr * lit * lit * .2;
  return vec4(mix(seen, own.low * .8, 1. - exp(-far * .0018)), far);
}
