// A library: shelves of books along an aisle and at its end, lamps on the tables, a tall window.
#include forms
#include rooms
uniform float night, windowLeft, windowRight, aisleLeft, aisleRight, deep, lamps, seed, sunX;

const vec3 low = vec3(-3.3, 0, -10), high = vec3(3.3, 3.5, 2.2);
const int walls = 2, stack = 3, oak = 4, leather = 5, brass = 6, green = 7, paper = 8, pot = 9, dark = 10;

int panes() { return night > .5 ? 0 : 2; }
Pane paneOf(int n) { if (n == 1) return behind(low, high); return Pane(vec3(windowLeft, .9, -deep), vec3(windowRight, 3.1, -deep)); }
int bulbs() { return night > .5 ? int(lamps) + 1 : 0; }
// The first three hang, the others stand on tables and at the shelves. The last is above the camera.
vec4 bulbOf(int n) {
  float i = float(n), side = mod(i, 2.) * 2. - 1.;
  if (n == int(lamps)) return vec4(.8, 3.1, -1.2, .12);
  if (n < 3) return vec4(.9 * (i - 1.) + .3 * chance(vec2(n, seed)), 2.75, -deep + 1.6 + .7 * i, .085);
  return vec4(side * (1.25 + .3 * chance(vec2(n, seed))), n < 5 ? 1.2 : 2.3, -deep + .9 + .7 * floor((i - 3.) * .5), .05);
}
vec3 bulbLight(int n) { return vec3(1, .76, .52) * (n < 3 ? 70. : 150.); }
vec3 sunOf() { return normalize(vec3(sunX, .7, -.8)); }
vec3 sunshine() { return vec3(1, .84, .64) * 16. * (1. - night); }
vec3 outside(vec3 ray) { return ray.z > 0. ? vec3(4.2, 4.1, 3.9) : night > .5 ? vec3(.01, .013, .02) : gardenAt(ray + vec3(seed, 0, 0)) * 1.3; }

void desk(inout Hit hit, vec3 from, vec3 ray, float side) {
  vec3 at = vec3(side * 1.35, 0, -deep + .9);
  box(hit, from, ray, at + vec3(-.6, .72, -.4), at + vec3(.6, .77, .4), oak);
  box(hit, from, ray, at + vec3(-.55, 0, -.35), at + vec3(-.48, .72, .35), oak);
  box(hit, from, ray, at + vec3(.48, 0, -.35), at + vec3(.55, .72, .35), oak);
  box(hit, from, ray, at + vec3(-.42, .77, -.1), at + vec3(-.16, .77 + .1 * (1.5 + side), .1), leather);
  box(hit, from, ray, at + vec3(.12, .77, .02), at + vec3(.42, .79, .24), paper);
  chair(hit, from, ray, at + vec3(.1, 0, .62), 1., oak);
}
void things(inout Hit hit, vec3 from, vec3 ray) {
  shell(hit, from, ray, vec3(low.xy, -deep), high, walls);
  if (night < .5 && hit.facing.z < -.5) hit.of = pane;
  glazed(hit, from + ray * hit.far, paneOf(0), vec2(3, 4), dark);
  box(hit, from, ray, vec3(low.x, 0, -deep + 1.7), vec3(aisleLeft, 2.9, -4.9), stack);
  box(hit, from, ray, vec3(aisleRight, 0, -deep + 1.7), vec3(high.x, 2.9, -4.9), stack);
  for (int i = 0; i < int(lamps); i++) { vec4 own = bulbOf(i); ball(hit, from, ray, own.xyz, own.w, bulb); }
  when (meets(from, ray, vec3(-2.1, 0, -deep + .3), vec3(2.1, 1.25, -deep + 1.9), hit.far)) for (int i = 0; i < 2; i++) desk(hit, from, ray, float(i * 2 - 1));
  vec3 tub = vec3(windowLeft - .3, 0, -deep + .5);
  pole(hit, from, ray, tub, .4, .17, pot);
  when (meets(from, ray, tub + vec3(-.5, .3, -.5), tub + vec3(.5, 2., .5), hit.far)) bush(hit, from, ray, tub + vec3(0, 1.1, 0), vec3(.45, .75, .45), .06, green);
}
Skin wallsOf(Hit hit, vec3 at) {
  vec3 colour = vec3(.50, .45, .37);
  when (hit.facing.y > .5) colour = boards(at.xz + 40., .12, vec3(.27, .17, .10));
  when (hit.facing.z > .5 && at.y < 3.05 && (at.x < windowLeft - .1 || at.x > windowRight + .1)) colour = books(at.xy + seed * 9.6, vec3(.17, .095, .05));
  return Skin(colour, hit.facing.y > .5 ? .4 : 0., vec3(0));
}
Skin skinOf(Hit hit, vec3 at, vec3 ray) {
  Skin skin = Skin(vec3(.04, .03, .025), .3, vec3(0));
  when (hit.of == pane) skin.glow = outside(ray);
  when (hit.of == walls) skin = wallsOf(hit, at);
  when (hit.of == stack) skin.colour = books(vec2(abs(hit.facing.x) > .5 ? at.z : at.x, at.y) + vec2(30. + seed * 9.6, 0), vec3(.18, .10, .055));
  if (hit.of == bulb) skin.glow = vec3(7, 4.4, 2.1) * mix(.5, 1., night);
  if (hit.of == oak) skin.colour = vec3(.24, .14, .075);
  if (hit.of == leather) skin.colour = vec3(.22, .05, .035);
  if (hit.of == green) skin.colour = mix(vec3(.03, .07, .02), vec3(.12, .21, .06), chance(floor(at * 30.)));
  if (hit.of == paper) skin.colour = vec3(.7, .66, .56);
  if (hit.of == pot) skin.colour = vec3(.45, .42, .38);
  return skin;
}
