// The hall of a large aquarium: dark, but for the blue of its water.
#define shade water
#include underwater
#undef shade
#include hall
uniform float swimmer, swimmerX, swimmerY, swimmerSize, lean, brightness;

vec3 daylit() { return vec3(.05, .28, .62); }
vec3 edges() { return vec3(.16, 4.3, 4.9); }
int lamps() { return 0; }
Lamp lampOf(int n) { return Lamp(vec3(0), 1., vec3(0)); }
void things(inout Hit hit, vec3 from, vec3 ray) {}

Skin skinOf(Hit hit, vec3 at) {
  // A spot from above shows people the way.
  vec3 spot = vec3(1, .84, .68) * .035 * smoothstep(4.5, 1.5, length(at.xz + vec2(0, 3)));
  if (hit.of == ground_) return Skin(vec3(.24, .24, .25) * (.75 + .5 * clouds(at.xz * 1.7, 5)), 1.2 + .5 * clouds(at.xz * 3. + 9., 4), spot);
  return Skin(vec3(.11, .11, .12) * (.8 + .4 * clouds(at.xy * 2., 4)), 0., vec3(0));
}

// A manta from below: how much of it is there. Its wings are bent up.
float manta(vec2 at) {
  float x = abs(at.x), wide = min(x, 1.); at.y -= .08 * x * x;
  float front = mix(.3, -.1, wide * wide), back = -.45 + .35 * pow(wide, .5);
  float horn = min(.035 - abs(x - .13), .42 - at.y), tail = min(.016 + .016 * at.y - x, at.y + .95);
  float body = min(min(front - at.y, at.y - back), 1. - x);
  return smoothstep(-.012, .02, max(body, max(min(horn, at.y), min(tail, -at.y))));
}
// A whale shark from the side, its head at the right.
float shark(vec2 at) {
  float along = clamp((at.x + 1.) / 2., 0., 1.), thick = .26 * pow(along, .75) * pow(1. - along, .3) + .012;
  float body = min(thick - abs(at.y + .02 * sin(along * 6.)), 1. - abs(at.x));
  vec2 fin = at - vec2(-.12, .12); float above = min(fin.x + .16 - fin.y * .9, min(.16 - fin.y, .06 - fin.x - fin.y * .1)) * step(-.05, fin.y);
  vec2 arm = at - vec2(.42, -.1); float below = min(arm.x + .14 - arm.y * .3, min(.08 - arm.x + arm.y * .7, arm.y + .3)) * step(arm.y, .05);
  vec2 end = at + vec2(.96, 0.); float tail = min(.05 - abs(end.x + abs(end.y) * .45) * .8, .27 - abs(end.y - .07));
  return smoothstep(-.008, .016, max(max(body, tail), max(above, below)));
}

vec3 view(vec3 ray) {
  vec3 seen = water(ray).rgb * brightness;
  // A hall's water is lit by white lamps: bluer than the sea.
  seen *= vec3(.7, .9, 1.12);
  vec2 at = (ray.xy / -ray.z - vec2(swimmerX, swimmerY)) / max(.01, swimmerSize);
  at = mat2(cos(lean), -sin(lean), sin(lean), cos(lean)) * at;
  float there = swimmer < .5 ? 0. : swimmer < 1.5 ? manta(at * vec2(1, 1.25)) : shark(at);
  float belly = swimmer < 1.5 ? exp(-dot(at, at) * 9.) : smoothstep(.02, -.12, at.y);
  return mix(seen, seen * .3 + vec3(.012, .06, .11) * (.5 + 1.5 * belly), there * .85);
}
