// A living room: a sofa under pictures, a window with curtains, plants, a lamp, and a string of small lights.
#include forms
#include rooms
uniform float night, windowLeft, windowRight, sofaAt, lampAt, plantAt, wallRed, wallGreen, wallBlue, seed, sunX;

const vec3 low = vec3(-3.2, 0, -7.4), high = vec3(3.2, 2.75, 2.2);
const int walls = 2, cloth = 3, cushion = 4, green = 5, pot = 6, print = 7, curtain = 8, wood = 9, shade_ = 10, dark = 11, rug = 12, paper = 13;

int panes() { return night > .5 ? 0 : 2; }
Pane paneOf(int n) { if (n == 1) return behind(low, high); return Pane(vec3(windowLeft, .35, low.z), vec3(windowRight, 2.4, low.z)); }
// The floor lamp, the string, and another lamp above the camera.
const int strung = 14;
int bulbs() { return night > .5 ? 6 : 0; }
vec4 bulbOf(int n) {
  if (n == 0) return vec4(lampAt, 1.63, -6.9, .22);
  if (n == 5) return vec4(.9, 2.5, -1.4, .12);
  float i = (float(n) - 1.) * (float(strung) / 4.) + 1.;
  return vec4(mix(sofaAt - 1.5, sofaAt + 1.5, i / float(strung)), 2.25, -6.75, .035);
}
vec4 smallBulb(int n) { float i = float(n) / float(strung - 1); return vec4(mix(sofaAt - 1.6, sofaAt + 1.6, i), 2.42 - .22 * abs(sin(i * pi * 3.)) + .03 * chance(vec2(n, seed)), -7.34, .016); }
vec3 bulbLight(int n) { return vec3(1, .76, .52) * (n == 0 ? 26. : n == 5 ? 60. : 55.); }
vec3 sunOf() { return normalize(vec3(sunX, .6, -.8)); }
vec3 sunshine() { return vec3(1, .82, .6) * 15. * (1. - night); }
vec3 outside(vec3 ray) { return ray.z > 0. ? vec3(1.7, 1.72, 1.75) : night > .5 ? streetAt(ray) * .6 : gardenAt(ray + vec3(seed, 0, 0)) * 1.2; }

void sofa(inout Hit hit, vec3 from, vec3 ray) {
  vec3 at = vec3(sofaAt, 0, -6.75);
  box(hit, from, ray, at + vec3(-1.05, .12, -.45), at + vec3(1.05, .44, .42), cloth);
  box(hit, from, ray, at + vec3(-1.05, .44, -.45), at + vec3(1.05, .86, -.2), cloth);
  box(hit, from, ray, at + vec3(-1.22, .1, -.45), at + vec3(-1.02, .63, .42), cloth);
  box(hit, from, ray, at + vec3(1.02, .1, -.45), at + vec3(1.22, .63, .42), cloth);
  for (int i = 0; i < 4; i++) { vec3 own = at + vec3(-.78 + .5 * float(i) + .16 * chance(vec2(i, seed)), .44, -.14); box(hit, from, ray, own - vec3(.2, 0, .07), own + vec3(.2, .32 + .08 * chance(vec2(i, 5)), .07), cushion + 20 + i); }
}
void things(inout Hit hit, vec3 from, vec3 ray) {
  shell(hit, from, ray, low, high, walls);
  if (night < .5 && hit.facing.z < -.5) hit.of = pane;
  vec3 at = from + ray * hit.far;
  glazed(hit, at, paneOf(0), vec2(2, 1), paper);
  vec2 hung = vec2(abs(fract((at.x - sofaAt) / .72 + .5) - .5) * .72, abs(at.y - 1.55 - .08 * chance(vec2(floor((at.x - sofaAt) / .72 + .5), seed))));
  if (hit.of == walls && hit.facing.z > .5 && abs(at.x - sofaAt) < 1.06 && hung.x < .26 && hung.y < .34) hit.of = hung.x > .235 || hung.y > .315 ? wood : print;
  for (int i = 0; i < 2; i++) { float x = i == 0 ? windowLeft - .12 : windowRight + .12; box(hit, from, ray, vec3(x - .24, .05, low.z + .06 + .05 * sin(at.x * 60.)), vec3(x + .24, 2.6, low.z + .16), curtain); }
  when (meets(from, ray, vec3(sofaAt - 1.3, 0, -7.3), vec3(sofaAt + 1.3, .95, -6.2), hit.far)) sofa(hit, from, ray);
  pole(hit, from, ray, vec3(lampAt, 0, -6.9), 1.5, .015, dark);
  pole(hit, from, ray, vec3(lampAt, 1.46, -6.9), .34, .21, shade_);
  when (night > .5 && meets(from, ray, vec3(sofaAt - 1.7, 2.1, -7.39), vec3(sofaAt + 1.7, 2.5, -7.3), hit.far)) for (int i = 0; i < strung; i++) { vec4 own = smallBulb(i); ball(hit, from, ray, own.xyz, own.w, bulb); }
  for (int i = 0; i < 2; i++) {
    vec3 tub = i == 0 ? vec3(plantAt, 0, -6.6) : vec3(-plantAt * .96, 0, -7.);
    pole(hit, from, ray, tub, .38, .18, pot);
    when (meets(from, ray, tub + vec3(-.6, .3, -.6), tub + vec3(.6, 2.1, .6), hit.far)) bush(hit, from, ray, tub + vec3(0, 1.12, 0), vec3(.5, .85, .5), .085, green);
  }
}
Skin wallsOf(Hit hit, vec3 at) {
  vec3 colour = vec3(.68, .66, .62);
  when (hit.facing.y > .5) colour = length((at.xz - vec2(0, -5.6)) * vec2(.55, 1.)) < 1.1 ? vec3(.52, .45, .37) * (.8 + .4 * clouds(at.xz * 9., 4)) : boards(at.xz + 40., .13, vec3(.36, .25, .16));
  when (abs(hit.facing.y) < .5) colour = plaster(at.xy + at.z, vec3(wallRed, wallGreen, wallBlue));
  return Skin(colour, hit.facing.y > .5 ? .2 : 0., vec3(0));
}
Skin skinOf(Hit hit, vec3 at, vec3 ray) {
  Skin skin = Skin(vec3(.04), .1, vec3(0)); float kind = chance(vec2(hit.of, seed));
  when (hit.of == pane) skin.glow = outside(ray);
  when (hit.of == walls) skin = wallsOf(hit, at);
  when (hit.of == print) skin.colour = mix(vec3(.66, .6, .5), mix(vec3(.16, .22, .2), vec3(.5, .25, .14), clouds(at.xy * 2. + 9., 2)), smoothstep(.46, .54, clouds(at.xy * 4. + seed, 3)));
  if (hit.of == bulb) skin.glow = vec3(12, 7.2, 3.1);
  if (hit.of == cloth) skin.colour = mod(seed, 2.) < .5 ? vec3(.12, .19, .17) : vec3(.46, .41, .34);
  if (hit.of > 20) skin.colour = kind < .3 ? vec3(.5, .24, .12) : kind < .6 ? vec3(.62, .56, .46) : kind < .8 ? vec3(.5, .36, .12) : vec3(.13, .2, .2);
  if (hit.of == curtain) { skin.colour = vec3(.72, .68, .6) * (.82 + .18 * sin(at.x * 70.)); skin.glow = vec3(.2, .19, .175) * (1. - night); }
  if (hit.of == shade_) { skin.colour = vec3(.7, .62, .5); skin.glow = vec3(1.9, 1.12, .55) * night; }
  if (hit.of == green) skin.colour = mix(vec3(.035, .08, .025), vec3(.13, .23, .07), chance(floor(at * 20.)));
  if (hit.of == pot) skin.colour = vec3(.5, .4, .3);
  if (hit.of == wood) skin.colour = vec3(.3, .19, .1);
  if (hit.of == paper) skin.colour = vec3(.7);
  return skin;
}
