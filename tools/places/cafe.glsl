// A cafe: a bar on one side, tables at a window on the other, lamps above.
#include forms
#include rooms
uniform float night, windowLeft, windowRight, barLeft, barRight, wall, lamps, seed, sunX;

const vec3 low = vec3(-3.5, 0, -8.8), high = vec3(3.5, 3.3, 2.2);
const int walls = 2, wood = 3, brass = 4, green = 5, pot = 6, stock = 7, cup = 8, seat = 9, marble = 10, dark = 11, shelf = 12, shade_ = 13;

int panes() { return night > .5 ? 0 : 2; }
Pane paneOf(int n) { if (n == 1) return behind(low, high); return Pane(vec3(windowLeft, .75, low.z), vec3(windowRight, 2.75, low.z)); }
// The last is above the camera.
int bulbs() { return night > .5 ? int(lamps) + 1 : 0; }
vec4 bulbOf(int n) {
  if (n == int(lamps)) return vec4(.8, 2.9, -1.5, .09);
  float i = float(n), isBar = step(i, 2.5);
  return mix(vec4(mix(windowLeft, windowRight, (i - 2.5) / max(1., lamps - 3.)), 2.1 + .5 * chance(vec2(n, seed)), -6.3 - 1.8 * chance(vec2(n, 5)), .035),
    vec4(mix(barLeft, barRight, (i + .5) / 3.), 2.12, -6.7, .05), isBar);
}
vec3 bulbLight(int n) { return vec3(1, .68, .40) * 260.; }
vec3 sunOf() { return normalize(vec3(sunX, .62, -.8)); }
vec3 sunshine() { return vec3(1, .82, .6) * 16. * (1. - night); }
vec3 outside(vec3 ray) { return ray.z > 0. ? vec3(2.6, 2.6, 2.6) : night > .5 ? streetAt(ray) : gardenAt(ray + vec3(seed, 0, 0)); }

void bar(inout Hit hit, vec3 from, vec3 ray) {
  box(hit, from, ray, vec3(barLeft, 1.04, -7.1), vec3(barRight, 1.1, -6.35), marble);
  box(hit, from, ray, vec3(barLeft + .05, 0, -7.0), vec3(barRight - .05, 1.04, -6.45), wood);
  for (int i = 0; i < 3; i++) {
    float up = 1.35 + .42 * float(i);
    box(hit, from, ray, vec3(barLeft, up, low.z), vec3(barRight, up + .035, low.z + .3), shelf);
  }
  box(hit, from, ray, vec3(barLeft + .04, 1.385, low.z + .08), vec3(barRight - .04, 2.55, low.z + .09), stock);
  box(hit, from, ray, vec3(barLeft + .3, 1.1, -6.95), vec3(barLeft + .95, 1.52, -6.55), brass);
  for (int i = 0; i < 4; i++) pole(hit, from, ray, vec3(mix(barLeft, barRight, .55 + .1 * float(i)), 1.1, -6.7 + .1 * chance(vec2(i, 4))), .09 + .12 * chance(vec2(i, 8)), .045, cup);
}
void table(inout Hit hit, vec3 from, vec3 ray, vec3 at) {
  pole(hit, from, ray, at + vec3(0, .72, 0), .03, .36, marble);
  pole(hit, from, ray, at, .72, .03, dark);
  pole(hit, from, ray, at + vec3(.1, .75, .05), .08, .04, cup);
  pole(hit, from, ray, at + vec3(-.08, .75, -.1), .14, .03, green);
  chair(hit, from, ray, at + vec3(-.62, 0, -.1), -1., seat);
  chair(hit, from, ray, at + vec3(.62, 0, .05), -1., seat);
}
void things(inout Hit hit, vec3 from, vec3 ray) {
  shell(hit, from, ray, low, high, walls);
  float side = (windowLeft + windowRight) * .5;
  if (night < .5 && hit.facing.z < -.5) hit.of = pane;
  glazed(hit, from + ray * hit.far, paneOf(0), vec2(3, 1.4), dark);
  when (meets(from, ray, vec3(low.x, 2., -8.2), vec3(high.x, 2.7, -6.2), hit.far)) for (int i = 0; i < int(lamps); i++) {
    vec4 own = bulbOf(i);
    ball(hit, from, ray, own.xyz, own.w, bulb);
    if (i < 3) pole(hit, from, ray, own.xyz + vec3(0, .05, 0), .12, .13, shade_);
  }
  when (meets(from, ray, vec3(barLeft, 0, low.z), vec3(barRight, 2.6, -6.3), hit.far)) bar(hit, from, ray);
  for (int i = 0; i < 2; i++) {
    vec3 foot = vec3(side - .75 + 1.7 * float(i), 0, -7.6 + .6 * float(i));
    when (meets(from, ray, foot - vec3(1.1, 0, .5), foot + vec3(1.1, 1.1, .5), hit.far)) table(hit, from, ray, foot);
  }
  vec3 tub = vec3(windowRight + .25, 0, -8.1);
  pole(hit, from, ray, tub, .42, .2, pot);
  bush(hit, from, ray, tub + vec3(0, 1.15, 0), vec3(.55, .75, .5), .055, green);
  bush(hit, from, ray, vec3(windowLeft - .1, 2.75, -8.5), vec3(.4, .5, .3), .05, green);
}
Skin wallsOf(vec3 at) {
  vec2 flat_ = vec2(at.x + at.z, at.y); vec3 colour = vec3(.5, .46, .4);
  when (at.y < .01) colour = boards(at.xz + 40., .14, vec3(.30, .21, .14));
  when (at.y > .01 && at.y < .95 && wall != 1.) colour = boards(flat_ + 30., .1, vec3(.24, .16, .11));
  when (at.y > .95 && at.y < high.y - .01 && wall != 1.) colour = plaster(flat_, wall < .5 ? vec3(.10, .19, .17) : vec3(.62, .53, .42));
  when (at.y > .01 && at.y < high.y - .01 && wall == 1.) colour = bricks(flat_, vec3(.38, .21, .15));
  return Skin(colour, at.y < .01 ? .3 : 0., vec3(0));
}
vec3 bottles(vec3 at) {
  vec2 own = floor(vec2(at.x / .085, at.y / .42)); float kind = chance(own + seed), up = fract((at.y - 1.35) / .42), off = abs(fract(at.x / .085) - .5);
  if (up > .35 + .5 * chance(own + 5.) || off > .40 - .25 * smoothstep(.5, .6, up)) return vec3(.10, .07, .045);
  return kind < .3 ? vec3(.7, .66, .58) : kind < .55 ? vec3(.32, .14, .04) : kind < .75 ? vec3(.06, .13, .07) : vec3(.42, .3, .12);
}
Skin skinOf(Hit hit, vec3 at, vec3 ray) {
  Skin skin = Skin(vec3(.03), .5, vec3(0));
  when (hit.of == pane) skin.glow = outside(ray);
  when (hit.of == walls) skin = wallsOf(at);
  when (hit.of == stock) skin.colour = bottles(at);
  when (hit.of == wood) skin.colour = boards(at.xy + 20., .16, vec3(.20, .13, .08));
  if (hit.of == bulb) skin.glow = vec3(9, 5.2, 2.1) * mix(.5, 1., night);
  if (hit.of == seat) skin.colour = vec3(.26, .17, .10);
  if (hit.of == shelf) skin.colour = vec3(.28, .19, .12);
  if (hit.of == marble) skin = Skin(vec3(.58, .55, .50), 1., vec3(0));
  if (hit.of == brass) skin = Skin(vec3(.42, .36, .3), 5., vec3(0));
  if (hit.of == green) skin.colour = mix(vec3(.035, .085, .02), vec3(.13, .24, .06), chance(floor(at * 30.)));
  if (hit.of == pot) skin.colour = vec3(.42, .22, .14);
  if (hit.of == cup) skin = Skin(vec3(.75, .72, .66), 1., vec3(0));
  return skin;
}
