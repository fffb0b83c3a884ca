// A dark room full of candles: on the floor, on tables and shelves, most of them at the sides.
#include forms
uniform float seed, red, grn, blu;

const int count = 40, flame = 1, wax = 2, wood = 3, wall = 4, ground = 5;
const float deep = 6.4;

// Where a candle stands, and how tall it is.
vec4 candleOf(int n) {
  vec2 own = vec2(n, seed); float row = float(n % 4), side = n % 8 < 4 ? 1. : -1.;
  float across = side * (.5 + 1.9 * pow(chance(own), .8));
  return vec4(across, row < .5 ? 0. : row < 1.5 ? .82 : row < 2.5 ? 1.42 : 2.02, -deep + (row < .5 ? .5 + .9 * chance(own + 3.) : row < 1.5 ? .2 + .4 * chance(own + 3.) : .16), .08 + .2 * chance(own + 5.));
}

void things(inout Hit hit, vec3 from, vec3 ray) {
  float down = -from.y / ray.y, back = -(deep + from.z) / ray.z;
  if (down > 0.) hit = Hit(down, vec3(0, 1, 0), ground);
  if (back < hit.far) hit = Hit(back, vec3(0, 0, 1), wall);
  for (int side = -1; side < 2; side += 2) {
    float in_ = side < 0 ? -2.5 : .42, out_ = side < 0 ? -.42 : 2.5;
    box(hit, from, ray, vec3(in_, .76, -deep), vec3(out_, .82, -deep + .66), wood);
    box(hit, from, ray, vec3(in_, 1.38, -deep), vec3(out_, 1.42, -deep + .28), wood);
    box(hit, from, ray, vec3(in_, 1.98, -deep), vec3(out_, 2.02, -deep + .28), wood);
  }
  for (int i = 0; i < count; i++) {
    vec4 own = candleOf(i); float thick = .026 + .02 * chance(vec2(i, seed + 8.));
    pole(hit, from, ray, own.xyz, own.w, thick, wax + 10 * (i + 1));
    // A flame is four times as tall as wide.
    vec3 tall = vec3(1, .26, 1); vec3 way = ray * tall; float stretch = length(way); Hit lit = Hit(hit.far * stretch, vec3(0), 0);
    ball(lit, from * tall, way / stretch, (own.xyz + vec3(0, own.w + .045, 0)) * tall, .0115, flame);
    if (lit.of == flame) hit = Hit(lit.far / stretch, vec3(0), flame);
  }
}

vec4 shade(vec3 ray) {
  vec3 from = vec3(0, eyes, 0); Hit hit = Hit(90., vec3(0), 0); things(hit, from, ray);
  vec3 at = from + ray * hit.far;
  if (hit.of == flame) return vec4(vec3(22., 10., 2.9), hit.far);
  float light = 0.;
  for (int i = 0; i < count; i++) {
    vec4 own = candleOf(i); vec3 to = own.xyz + vec3(0, own.w + .05, 0) - at; float far = dot(to, to) + .012;
    // A shelf keeps the light of what stands on it from what is below.
    float open = own.y > .1 && at.y < own.y - .01 && at.z < own.z + .5 ? .12 : 1.;
    light += open * max(.04, dot(to, hit.facing) * inversesqrt(far)) / far;
  }
  vec3 colour = vec3(.5, .42, .32), glow = vec3(0);
  if (hit.of == wall) colour = vec3(red, grn, blu) * (.5 + 1.1 * clouds(at.xy * 1.4 + seed, 6));
  if (hit.of == wood) colour = vec3(.16, .09, .045) * (.7 + .7 * clouds(at.xz * vec2(2, 30), 3));
  if (hit.of == ground) colour = boards(at.xz + 40., .15, vec3(.16, .10, .06));
  if (hit.of >= 10) { vec4 own = candleOf(hit.of / 10 - 1); glow = vec3(1.9, .82, .25) * exp((at.y - own.y - own.w) * 22.); }
  return vec4(colour * vec3(1., .60, .29) * (light * .03 + .02) + glow, hit.far);
}
