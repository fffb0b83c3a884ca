// The lounge of a hotel on the moon.
#define shade moon
#include moon
#undef shade
#include hall
// Where the lamps stand, across.
uniform float tableLamp, ballLamp;

const int sofa = 3, glowing = 4, brass = 5;
const float seatHigh = .45, seatWide = .7;

vec3 daylit() { return vec3(.05, .065, .1); }
vec3 edges() { return vec3(.5, 4.1, 4.4); }
// Before the window they hang in two clusters, on cords of different lengths: out of focus, they are what is seen beside heads.
const int hanging = 7;
int lamps() { return 2 + hanging; }
Lamp lampOf(int n) {
  if (n == 0) return Lamp(vec3(tableLamp, .83, -6.1), .1, vec3(1, .62, .32) * .4);
  if (n == 1) return Lamp(vec3(ballLamp, .17, -5.7), .17, vec3(1, .62, .32) * .5);
  float own = float(n - 2), side = n < 6 ? -1. : 1.;
  vec2 off = vec2(chance(vec2(own, seed)), chance(vec2(own, seed + 7.)));
  return Lamp(vec3(side * (1. + 1.3 * off.x), 1.9 + 1.2 * off.y, -5.4 + 1.6 * chance(vec2(own, seed + 3.))), .055, vec3(1, .6, .3) * .22);
}

void things(inout Hit hit, vec3 from, vec3 ray) {
  // A long sofa follows the window.
  drum(hit, from, ray, round_ - seatWide, .1, seatHigh, sofa);
  float down = (seatHigh - from.y) / ray.y;
  if (down > 0. && down < hit.far && length((from + ray * down).xz - vec2(0, behind)) > round_ - seatWide) hit = Hit(down, vec3(0, 1, 0), sofa);
  Lamp own = lampOf(0);
  pole(hit, from, ray, vec3(own.at.x, .5, own.at.z), .03, .27, brass);
  pole(hit, from, ray, vec3(own.at.x, 0, own.at.z), .72, .02, brass);
  ball(hit, from, ray, own.at, own.size, glowing);
  for (int n = 1; n < lamps(); n++) {
    own = lampOf(n);
    ball(hit, from, ray, own.at, own.size, glowing);
    if (n > 1) pole(hit, from, ray, own.at, 4., .006, brass);
  }
}

Skin skinOf(Hit hit, vec3 at) {
  float along = aroundAt(at), inward = round_ - length(at.xz - vec2(0, behind));
  vec3 warm = vec3(1, .76, .5);
  if (hit.of == ground_) {
    // Large plates of stone. Light comes from below the sofa.
    vec2 joint = abs(fract(at.xz / 1.2 + vec2(.5, .2)) - .5) * 1.2;
    vec3 stone = vec3(.40, .37, .335) * (.8 + .4 * clouds(at.xz * 2.3, 6)) * (1. - .35 * smoothstep(.592, .597, max(joint.x, joint.y)));
    return Skin(stone, .7, warm * .3 * exp(-max(0., inward - seatWide) * 4.5));
  }
  if (hit.of == sofa) {
    float seam = abs(fract(along / .8) - .5) * .8, soft = smoothstep(.4, .37, seam);
    return Skin(vec3(.50, .42, .33) * (.35 + .65 * soft) * (.92 + .16 * clouds(vec2(along, at.y) * 40., 2)) * (hit.facing.y > .5 ? 1. : smoothstep(.02, .2, at.y)), 0., vec3(0));
  }
  if (hit.of == glowing) return Skin(vec3(0), 0., vec3(2.6, 1.35, .55));
  if (hit.of == brass) return Skin(vec3(.3, .23, .14), 2., vec3(0));
  // Light runs along the ceiling's edge.
  if (hit.of == ceiling) return Skin(vec3(.62, .59, .55), 0., warm * .5 * smoothstep(.5, 0., inward));
  return Skin(vec3(.55, .54, .52), 0., vec3(0));
}

// In the evening: the dust lies in a low sun, far darker than the earth, and there are stars.
vec3 view(vec3 ray) {
  vec4 seen = moon(ray);
  if (seen.a != 5000.) return seen.rgb * vec3(.1, .115, .15);
  return seen.rgb * .75 + (max(seen.r, seen.b) > .02 ? vec3(0) : milkyWay(ray, vec3(.75, .6, .2), vec3(.2, .3, -1)) * vec3(.6, .75, 1.5) + stars(ray, .2) * .7);
}
