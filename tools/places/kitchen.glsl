// A kitchen: cupboards and shelves along a wall, a window above the sink, lamps above a counter of wood.
#include forms
#include rooms
uniform float night, windowLeft, windowRight, shelfLeft, shelfRight, red, grn, blu, seed, sunX;

const vec3 low = vec3(-3, 0, -7.2), high = vec3(3, 2.75, 2.2);
const int walls = 2, cupboard = 3, marble = 4, oak = 5, steel = 6, copper = 7, green = 8, pot = 9, plate = 10, dark = 11, fruit = 12, paper = 13;

int panes() { return night > .5 ? 0 : 2; }
Pane paneOf(int n) { if (n == 1) return behind(low, high); return Pane(vec3(windowLeft, 1.12, low.z), vec3(windowRight, 2.3, low.z)); }
// Two hang above the counter, one shines on the worktop from under the shelf, one is above the camera.
int bulbs() { return night > .5 ? 4 : 0; }
vec4 bulbOf(int n) {
  if (n == 3) return vec4(.9, 2.5, -1.4, .12);
  if (n == 2) return vec4((shelfLeft + shelfRight) * .5, 1.42, -6.9, .04);
  return vec4((windowLeft + windowRight) * .5 + .9 * float(n) - .45, 2.02, -6.1, .075);
}
vec3 bulbLight(int n) { return vec3(1, .77, .53) * (n == 3 ? 80. : n == 2 ? 210. : 120.); }
vec3 sunOf() { return normalize(vec3(sunX, .55, -.8)); }
vec3 sunshine() { return vec3(1, .83, .62) * 16. * (1. - night); }
vec3 outside(vec3 ray) { return ray.z > 0. ? vec3(2.4, 2.4, 2.35) : night > .5 ? streetAt(ray) * .5 : gardenAt(ray + vec3(seed, 0, 0)) * 1.2; }

void shelves(inout Hit hit, vec3 from, vec3 ray) {
  for (int i = 0; i < 2; i++) {
    float up = 1.5 + .42 * float(i);
    box(hit, from, ray, vec3(shelfLeft, up, low.z), vec3(shelfRight, up + .035, low.z + .28), oak);
    for (int j = 0; j < 7; j++) {
      vec2 own = vec2(i * 9 + j, seed); float x = mix(shelfLeft + .12, shelfRight - .12, (float(j) + .6 * chance(own)) / 6.6);
      pole(hit, from, ray, vec3(x, up + .035, low.z + .14), .08 + .17 * chance(own + 3.), .045 + .05 * chance(own + 7.), 20 + i * 9 + j);
    }
  }
}
void things(inout Hit hit, vec3 from, vec3 ray) {
  shell(hit, from, ray, low, high, walls);
  if (night < .5 && hit.facing.z < -.5) hit.of = pane;
  glazed(hit, from + ray * hit.far, paneOf(0), vec2(2, 1), paper);
  box(hit, from, ray, vec3(low.x, .1, low.z), vec3(high.x, .88, low.z + .58), cupboard);
  box(hit, from, ray, vec3(low.x, .88, low.z), vec3(high.x, .92, low.z + .62), marble);
  float cool = windowLeft > 0. ? low.x : high.x - .8;
  box(hit, from, ray, vec3(cool, 0, low.z), vec3(cool + .8, 2.2, low.z + .68), cupboard);
  when (meets(from, ray, vec3(shelfLeft, 1.45, low.z), vec3(shelfRight, 2.3, low.z + .3), hit.far)) shelves(hit, from, ray);
  when (night > .5) for (int i = 0; i < 2; i++) { vec4 own = bulbOf(i); ball(hit, from, ray, own.xyz, own.w, bulb); pole(hit, from, ray, own.xyz + vec3(0, .05, 0), .16, .14, copper); }
  when (meets(from, ray, vec3(low.x, .9, low.z), vec3(high.x, 1.5, low.z + .6), hit.far)) {
    for (int i = 0; i < 4; i++) ball(hit, from, ray, vec3(shelfLeft + .5 + .1 * float(i), .98 + .03 * float(i % 2), low.z + .34), .055, fruit);
    pole(hit, from, ray, vec3(shelfRight - .3, .92, low.z + .3), .2, .12, copper);
    pole(hit, from, ray, vec3(shelfRight - .75, .92, low.z + .25), .3, .06, steel);
    for (int i = 0; i < 3; i++) {
      vec3 at = vec3(mix(windowLeft, windowRight, .2 + .3 * float(i)), .92, low.z + .14);
      pole(hit, from, ray, at, .13, .07, pot);
      bush(hit, from, ray, at + vec3(0, .25, 0), vec3(.14, .16, .13), .03, green);
    }
  }
}
Skin wallsOf(Hit hit, vec3 at) {
  vec3 colour = vec3(.66, .64, .6); vec2 tile = abs(fract(at.xy / vec2(.2, .1) + vec2(floor(at.y / .1) * .5, 0)) - .5);
  when (hit.facing.y > .5) colour = boards(at.xz + 40., .13, vec3(.36, .25, .16));
  if (hit.facing.z > .5 && at.y < 1.5) colour = vec3(.66, .65, .61) * (max(tile.x, tile.y) > .46 ? .7 : .9 + .15 * chance(floor(at.xy / vec2(.2, .1))));
  return Skin(colour, .2, vec3(0));
}
Skin skinOf(Hit hit, vec3 at, vec3 ray) {
  Skin skin = Skin(vec3(.04), .3, vec3(0)); float kind = chance(vec2(hit.of, seed));
  when (hit.of == pane) skin.glow = outside(ray);
  when (hit.of == walls) skin = wallsOf(hit, at);
  if (hit.of == bulb) skin.glow = vec3(8, 5.2, 2.6);
  if (hit.of == cupboard) {
    vec2 door = abs(fract(at.xy / vec2(.6, .82) + vec2(0, -.12)) - .5);
    skin.colour = vec3(red, grn, blu) * (max(door.x, door.y) > .488 ? .2 : abs(max(door.x, door.y) - .40) < .008 ? .7 : 1.);
    if (abs(door.x - .3) < .02 && abs(fract(at.y / .82) - .9) < .02) skin.colour = vec3(.5, .36, .16);
  }
  if (hit.of == marble) skin.colour = vec3(.68, .66, .62);
  if (hit.of == oak) skin.colour = vec3(.36, .23, .12);
  if (hit.of == steel) skin.colour = vec3(.5, .5, .48);
  if (hit.of == copper) skin.colour = vec3(.5, .24, .12);
  if (hit.of == fruit) skin.colour = vec3(.75, .36, .05);
  if (hit.of == green) skin.colour = mix(vec3(.05, .11, .03), vec3(.18, .3, .09), chance(floor(at * 40.)));
  if (hit.of == pot) skin.colour = vec3(.55, .27, .16);
  if (hit.of == paper) skin.colour = vec3(.7);
  if (hit.of >= 20) skin.colour = kind < .4 ? vec3(.7, .68, .62) : kind < .6 ? vec3(.5, .3, .14) : kind < .8 ? vec3(.22, .3, .32) : vec3(.62, .5, .3);
  return skin;
}
