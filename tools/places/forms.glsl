// Forms that rays meet inside rooms, and what those are made of.

// The renderer skips a loop that nobody needs, but works through both ways of every `if`.
#define when(is) for (bool isDue = (is); isDue; isDue = false)

struct Hit { float far; vec3 facing; int of; };

uint state;
float dice() { state = state * 747796405u + 2891336453u; return float(mixed(state) >> 8) / 16777216.; }

vec3 anywhere() { float z = 2. * dice() - 1., a = 2. * pi * dice(); return vec3(sqrt(1. - z * z) * vec2(cos(a), sin(a)), z); }

// Seen from outside.
void box(inout Hit hit, vec3 from, vec3 ray, vec3 low, vec3 high, int of) {
  vec3 a = (low - from) / ray, b = (high - from) / ray, near = min(a, b), end = max(a, b);
  float far = max(max(near.x, near.y), near.z);
  if (far > min(min(end.x, end.y), end.z) || far < 1e-3 || far > hit.far) return;
  hit = Hit(far, -sign(ray) * step(near.yzx, near) * step(near.zxy, near), of);
}
bool meets(vec3 from, vec3 ray, vec3 low, vec3 high, float most) {
  vec3 a = (low - from) / ray, b = (high - from) / ray, near = min(a, b), end = max(a, b);
  float far = max(max(near.x, near.y), near.z);
  return far < min(min(end.x, end.y), end.z) && far < most && min(min(end.x, end.y), end.z) > 0.;
}
// Seen from within: walls, floor and ceiling.
void shell(inout Hit hit, vec3 from, vec3 ray, vec3 low, vec3 high, int of) {
  vec3 end = max((low - from) / ray, (high - from) / ray);
  float far = min(min(end.x, end.y), end.z);
  if (far > hit.far) return;
  hit = Hit(far, -sign(ray) * step(end, end.yzx) * step(end, end.zxy), of);
}
void ball(inout Hit hit, vec3 from, vec3 ray, vec3 middle, float size, int of) {
  vec3 to = from - middle; float b = dot(to, ray), d = b * b - dot(to, to) + size * size;
  if (d < 0.) return;
  float far = -b - sqrt(d);
  if (far < 1e-3 || far > hit.far) return;
  hit = Hit(far, (to + ray * far) / size, of);
}
// Upright, with a lid: poles, pots, cups, shades, table tops. It may get narrower towards its foot.
void pole(inout Hit hit, vec3 from, vec3 ray, vec3 foot, float high, float size, int of) {
  vec2 to = from.xz - foot.xz; float a = dot(ray.xz, ray.xz), b = dot(to, ray.xz), d = b * b - a * (dot(to, to) - size * size);
  if (d < 0.) return;
  float far = (-b - sqrt(d)) / a, y = from.y + ray.y * far - foot.y;
  if (far > 1e-3 && far < hit.far && y > 0. && y < high) { hit = Hit(far, vec3(to + ray.xz * far, 0).xzy / size, of); return; }
  float lid = (foot.y + (ray.y < 0. ? high : 0.) - from.y) / ray.y;
  if (lid > 1e-3 && lid < hit.far && length(to + ray.xz * lid) < size) hit = Hit(lid, vec3(0, -sign(ray.y), 0), of);
}
// A cloud of leaves: each look passes between some of them.
void bush(inout Hit hit, vec3 from, vec3 ray, vec3 middle, vec3 size, float leaf, int of) {
  vec3 to = (from - middle) / size, way = ray / size; float a = dot(way, way), b = dot(to, way), d = b * b - a * (dot(to, to) - 1.);
  float far = max(0., (-b - sqrt(max(0., d))) / a), end = d < 0. ? -1. : min(hit.far, (-b + sqrt(d)) / a);
  for (int i = 0; i < 5 && far < end; i++) {
    far -= log(max(1e-6, dice())) * leaf * 1.6;
    if (far > end || noise((from + ray * far) / leaf + 90.) < .56) continue;
    vec3 facing = normalize(anywhere() + vec3(0, .5, 0));
    hit = Hit(far, facing * -sign(dot(facing, ray)), of); end = 0.;
  }
}
void chair(inout Hit hit, vec3 from, vec3 ray, vec3 foot, float back, int of) {
  box(hit, from, ray, foot + vec3(-.21, .43, -.21), foot + vec3(.21, .47, .21), of);
  for (int i = 0; i < 4; i++) {
    vec2 leg = vec2(i % 2, i / 2) * .4 - .2;
    box(hit, from, ray, foot + vec3(leg.x - .016, 0, leg.y - .016), foot + vec3(leg.x + .016, leg.y * back > 0. ? .92 : .44, leg.y + .016), of);
  }
  box(hit, from, ray, foot + vec3(-.21, .68, .2 * back - .012), foot + vec3(.21, .9, .2 * back + .012), of);
}

// Materials.

// Boards along one way, each with its own tone and grain.
vec3 boards(vec2 at, float wide, vec3 colour) {
  float row = floor(at.x / wide), piece = floor(at.y / 1.7 + chance(vec2(row, 3)) * 7.), gap = smoothstep(.0, .02, abs(fract(at.x / wide) - .5) - .475);
  float grain = clouds(vec2(at.x * 40., at.y * 2.5) + 30. * chance(vec2(row, piece)), 4);
  return colour * (.6 + .5 * chance(vec2(row, piece + 50.)) + .5 * (grain - .4)) * (1. - .75 * gap);
}
vec3 bricks(vec2 at, vec3 colour) {
  at /= vec2(.23, .075); float row = floor(at.y); at.x += mod(row, 2.) * .5; vec2 own = floor(at), in_ = abs(fract(at) - .5);
  float joint = max(smoothstep(.455, .49, in_.x), smoothstep(.38, .47, in_.y));
  return mix(colour * (.55 + .8 * chance(own)) * (.7 + .6 * clouds(at * 3., 3)), vec3(.36, .32, .28), joint * .8);
}
vec3 plaster(vec2 at, vec3 colour) { return colour * (.88 + .24 * clouds(at * 1.3, 6)); }

// Shelves of books: which way along, how high. Above the books it is dark.
vec3 books(vec2 at, vec3 wood) {
  const float shelf = .36;
  float row = floor(at.y / shelf), up = fract(at.y / shelf) * shelf;
  if (up < .026 || abs(fract(at.x / .96) - .5) > .484) return wood * (.8 + .4 * clouds(at * vec2(3, 30), 3));
  float x = at.x / .042 + 99. * chance(vec2(row, 7)), n = floor(x), set = floor(n / 6.);
  float wide = .3 + .4 * chance(vec2(n, row)); if (fract(x) > wide) n += .5;
  float own = chance(vec2(n * 2., row + 11.)), kind = chance(vec2(set, row + 31.)) * .7 + .3 * own, high = .2 + .09 * chance(vec2(set, row + 5.)) + .03 * own;
  if (up > high || chance(vec2(set, row + 77.)) > .93) return vec3(.012, .009, .007);
  vec3 colour = kind < .2 ? vec3(.2, .045, .03) : kind < .36 ? vec3(.045, .08, .06) : kind < .5 ? vec3(.04, .06, .12) : kind < .66 ? vec3(.2, .11, .05) : kind < .82 ? vec3(.4, .32, .2) : vec3(.55, .5, .42);
  float band = smoothstep(.012, .006, abs(up - high * .78)) + smoothstep(.008, .004, abs(up - high * .25));
  float round_ = 1. - 1.2 * pow(abs(fract(x) / max(wide, .01) - .5), 2.);
  return mix(colour * (.6 + .7 * own), vec3(.5, .36, .14), band * step(.5, chance(vec2(set, row + 3.))) * .7) * clamp(round_, .5, 1.);
}

// Behind a window: trees, walls and sky by day, a street's lamps by night. Far away, so only the way counts.
vec3 gardenAt(vec3 ray) {
  vec2 at = ray.xy / max(.2, abs(ray.z) + abs(ray.x)) * 13.;
  float leaves = clouds(at * 1.7, 3), up = smoothstep(-.4, 1.5, at.y + 4.5 * (clouds(at * .7 + 8., 3) - .5));
  return mix(mix(vec3(.06, .08, .035), vec3(.42, .50, .22), smoothstep(.36, .6, leaves)), vec3(1.2, 1.25, 1.3), up) * 1.5;
}
vec3 streetAt(vec3 ray) {
  vec2 at = ray.xy / max(.2, abs(ray.z)) * 26.; vec2 own = floor(at); float kind = chance(own + 60.);
  float lamp = smoothstep(.16, .1, length(at - own - .3 - .4 * vec2(chance(own), chance(own + 9.)))) * step(.76, kind) * smoothstep(7., 0., abs(at.y));
  vec3 colour = kind > .95 ? vec3(1, .2, .12) : kind > .91 ? vec3(.4, .9, .8) : kind > .83 ? vec3(1, .85, .65) : vec3(1, .55, .2);
  return vec3(.015, .018, .025) * (1. + ray.y) + colour * lamp * 5.;
}
