// A party: a garden in the evening below strings of lamps (INSIDE 0), or a wall behind an arch of balloons (INSIDE 1).
#include forms
uniform float seed, red, grn, blu, dark;

const int ground = 1, wall = 2, lamp = 3, wire = 4, leaf = 5, rubber = 10;

#if INSIDE
const int count = 150;
const float deep = 4.9;

// Along an arch from floor to floor, large ones with small ones between them.
vec4 balloonAt(int n) {
  vec2 own = vec2(n, seed); float along = (float(n) + .5) / float(count) * 2. - 1., large = chance(own + 3.);
  float size = n % 3 == 0 ? .15 + .08 * large : .07 + .06 * large, bend = clamp((abs(along) - .5) * 2., -1., 1.);
  // Upright below, half a circle above.
  vec2 at = bend > 0. ? vec2(sign(along) * 1.12, 1.75 * (1. - bend)) : vec2(1.12 * sin(along * pi), 1.75 + 1.05 * cos(along * pi));
  at.x += .08 * sin(at.y * 4. + seed * 2.);
  vec2 off = (vec2(chance(own + 5.), chance(own + 7.)) - .5) * .34;
  return vec4(at + off, -deep + .3 + .3 * chance(own + 9.), size);
}
vec3 balloonColour(int n) {
  float own = chance(vec2(n, seed + 40.));
  vec3 main = vec3(red, grn, blu);
  return own < .46 ? main : own < .66 ? mix(main, vec3(.92, .86, .78), .55) : own < .8 ? vec3(.9, .84, .76) : vec3(.78, .5, .2);
}
bool isGold(int n) { return chance(vec2(n, seed + 40.)) >= .8; }

void things(inout Hit hit, vec3 from, vec3 ray) {
  float down = -from.y / ray.y, back = -(deep + from.z) / ray.z;
  if (down > 0.) hit = Hit(down, vec3(0, 1, 0), ground);
  if (back > 0. && back < hit.far) hit = Hit(back, vec3(0, 0, 1), wall);
  // Balloons are a little taller than wide.
  vec3 tall = vec3(1, .86, 1), way = ray * tall; float stretch = length(way); way /= stretch;
  Hit own = Hit(hit.far * stretch, vec3(0), -1);
  for (int n = 0; n < count; n++) { vec4 it = balloonAt(n); ball(own, from * tall, way, it.xyz * tall, it.w, rubber + n); }
  if (own.of >= rubber) hit = Hit(own.far / stretch, normalize(own.facing * tall), own.of);
}

// What balloons mirror: a bright room with two large windows behind the camera.
vec3 roomAt(vec3 ray) {
  vec2 at = ray.xy / max(.05, ray.z), off = abs(at - vec2(-.75, .55)), other = abs(at - vec2(.9, .5));
  float window = ray.z > 0. ? smoothstep(.34, .3, max(off.x, off.y * .7)) * step(.02, off.x) + .6 * smoothstep(.2, .17, max(other.x, other.y * .55)) : 0.;
  return mix(vec3(.2, .16, .13), vec3(.75, .72, .7), smoothstep(-.6, .8, ray.y)) + window * vec3(8, 7.8, 7.4);
}

vec4 shade(vec3 ray) {
  state = mixed(floatBitsToUint(ray.x) ^ mixed(floatBitsToUint(ray.y) + uint(turn) * 977u));
  vec3 from = vec3(0, eyes, 0); Hit hit = Hit(90., vec3(0), 0); things(hit, from, ray);
  vec3 at = from + ray * hit.far, colour = vec3(red, grn, blu), gloss = vec3(0);
  if (hit.of == wall) colour = mix(vec3(.8, .76, .7), colour, .34) * (.95 + .1 * clouds(at.xy * 2., 4)) * (at.y < .12 ? 1.15 : 1.);
  if (hit.of == ground) colour = boards(at.xz + 40., .16, vec3(.42, .29, .19));
  float through_ = 0.;
  if (hit.of >= rubber) {
    int n = hit.of - rubber; colour = balloonColour(n); bool gold = isGold(n);
    float edge = pow(1. - max(0., -dot(ray, hit.facing)), 4.);
    gloss = roomAt(reflect(ray, hit.facing)) * (gold ? colour * 1.1 : vec3(.045 + .5 * edge));
    if (gold) colour *= .25;
    through_ = .22;
  }
  // Light from a large window: soft shadows come by chance. On the wall right behind heads dark ones would look like soot.
  float shade_ = hit.of == wall ? .6 : 0.;
  vec3 light = vec3(0);
  for (int i = 0; i < 4; i++) {
    vec3 to = normalize((i < 2 ? vec3(-2.4, 3.6, 2.6) : vec3(1.6, 3.2, 2.4)) + vec3(1.5, .9, .6) * anywhere() - at); Hit block = Hit(9., vec3(0), 0);
    things(block, at + hit.facing * .004, to);
    light += (i < 2 ? vec3(.56, .53, .49) : vec3(.24, .24, .25)) * (max(0., dot(to, hit.facing)) * (block.of > 0 ? shade_ : 1.) + through_ * .5);
  }
  vec3 up = normalize(hit.facing + .98 * anywhere()); Hit near = Hit(.7, vec3(0), 0); things(near, at + hit.facing * .004, up);
  light += (near.of > 0 ? .12 + .16 * shade_ : .34) * vec3(1., .97, .93);
  return vec4(colour * light + gloss, hit.far);
}
#else
const int strings = 7, bulbs = 13;

// Strings hang across the garden, one behind the other.
vec3 bulbAt(int row, int n) {
  float along = (float(n) + .1 + .8 * chance(vec2(row, seed + 9.))) / float(bulbs) * 2. - 1., far = 4.6 + 1.5 * float(row), tilt = chance(vec2(row, seed)) - .5;
  float high = eyes + .62 + .17 * far + .5 * chance(vec2(row, seed + 2.));
  return vec3(along * (2.2 + .5 * far), high + .09 * far * (along * along - 1.) + tilt * along * 1.1, -far + tilt * along);
}
// Crowns of trees over a hedge, lower in the middle.
float hedge(float x, float far) {
  float crown = hills(vec2(x * .42 + far * 3. + seed * 7., seed)).x, side = smoothstep(-.5, 3.5, abs(x) - .1 * far);
  return 1.5 + .05 * far + (.9 + 2.6 * side) * crown * crown + .3 * hills(vec2(x * 1.9, far)).x;
}

vec4 shade(vec3 ray) {
  vec3 from = vec3(0, eyes, 0); float down = ray.y < 0. ? -eyes / ray.y : 1e4, far = 60.;
  // Evening sky, brightest above the land.
  vec3 low = vec3(red, grn, blu), high = vec3(.035, .06, .16);
  vec3 seen = mix(low, high, smoothstep(-.02, .42, ray.y)) * (.85 + .3 * clouds(ray.xy * vec2(3, 11) + seed, 4)) * dark;
  vec3 lit = vec3(1., .56, .22);
  for (int i = 5; i >= 0; i--) {
    float away = 6.5 + 2.6 * float(i), step_ = -away / ray.z; vec3 at = from + ray * -away / ray.z;
    float top = hedge(at.x, away);
    float leaves = clouds(at.xy * 5. + away, 4);
    if (at.y < top + .9 * (leaves - .5) && at.y > -.2) {
      float near = 0.;
      for (int n = 0; n < bulbs; n++) { vec3 to = bulbAt(min(strings - 1, int((away - 4.6) / 1.5)), n) - at; near += 1. / (.5 + dot(to, to)); }
      seen = vec3(.05, .07, .035) * (.1 + 2.6 * leaves * leaves * leaves) * (lit * near * .42 + vec3(.16, .2, .34) * dark) + .012 * low; far = -away / ray.z;
    }
  }
  if (down < far) {
    vec3 at = from + ray * down; float pools = 0.;
    for (int row = 0; row < strings; row++) for (int n = 0; n < bulbs; n += 3) { vec3 to = bulbAt(row, n) - at; pools += 3. * to.y / pow(dot(to, to), 1.5); }
    seen = vec3(.055, .075, .035) * (.5 + clouds(at.xz * 9., 5)) * (lit * pools * .3 + vec3(.1, .12, .2) * dark); far = down;
  }
  for (int row = 0; row < strings; row++) {
    for (int n = 0; n < bulbs; n++) {
      vec3 to = bulbAt(row, n) - from; float along = dot(to, ray), off = length(to - ray * along);
      if (along < far && off < .034) { seen = mix(vec3(11., 4.6, 1.3), vec3(11., 5.8, 2.1), chance(vec2(n, row))); far = along; }
    }
  }
  // Small lamps hang in the leaves.
  for (int n = 0; n < 84; n++) {
    float side = n % 2 == 0 ? -1. : 1., own = chance(vec2(n, seed + 30.));
vec3 to = vec3(side * (.25 + 4.2 * own), .1 + 2.2 * chance(vec2(n, seed + 50.)), -5.9 - .5 * chance(vec2(n, seed + 70.))) - from; float along = dot(to, ray);
    if (along < far + .3 && length(to - ray * along) < .021) { seen = vec3(9., 3.8, 1.1); far = along; }
  }
  return vec4(seen, far);
}
#endif
