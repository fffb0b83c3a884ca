// The lounge of a hotel on the moon.
#define shade moon
#include moon
#undef shade
#include hall
// Where the lamps stand, across.
uniform float tableLamp, ballLamp;

const int sofa = 3, glowing = 4, brass = 5;
const float seatHigh = .45, seatWide = .7;

vec3 daylit() { return vec3(.34, .34, .35); }
vec3 edges() { return vec3(.5, 4.1, 4.4); }
int lamps() { return 4; }
Lamp lampOf(int n) {
  if (n == 0) return Lamp(vec3(tableLamp, .83, -6.1), .1, vec3(1, .74, .48) * .4);
  if (n == 1) return Lamp(vec3(ballLamp, .17, -5.7), .17, vec3(1, .74, .48) * .5);
  return Lamp(vec3(n == 2 ? -3.8 : 3.8, 4.3, -2.5), .03, vec3(1, .86, .7) * 3.);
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
  own = lampOf(1);
  ball(hit, from, ray, own.at, own.size, glowing);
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
  if (hit.of == glowing) return Skin(vec3(0), 0., vec3(2.4, 1.75, 1.1));
  if (hit.of == brass) return Skin(vec3(.3, .23, .14), 2., vec3(0));
  // Light runs along the ceiling's edge.
  if (hit.of == ceiling) return Skin(vec3(.62, .59, .55), 0., warm * .5 * smoothstep(.5, 0., inward));
  return Skin(vec3(.55, .54, .52), 0., vec3(0));
}

vec3 view(vec3 ray) { return moon(ray).rgb * .55; }
