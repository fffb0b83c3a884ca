// Rooms. Light is followed from surface to surface, as it really runs: soft shadows, dark corners and coloured walls come by themselves.
// A room tells what is in it (`things`), what that is made of (`skinOf`), and where its light comes from.

struct Skin { vec3 colour; float gloss; vec3 glow; };
struct Pane { vec3 low, high; };

// What a ray meets is one of these, or a number of the room's own. Their light reaches all else by beams, so it is only seen directly.
const int pane = 0, bulb = 1;

// How many looks there are at each pixel in a round, and how often light is thrown on.
const int looks = 5, throws = 3;

void things(inout Hit hit, vec3 from, vec3 ray);
Skin skinOf(Hit hit, vec3 at, vec3 ray);
vec3 outside(vec3 ray);
int panes(); Pane paneOf(int n);
int bulbs(); vec4 bulbOf(int n); vec3 bulbLight(int n);
vec3 sunOf(); vec3 sunshine();

// A window in the wall that was met, in a frame with so many panes.
void glazed(inout Hit hit, vec3 at, Pane own, vec2 parts, int frame) {
  if (hit.facing.z < .5 || any(lessThan(at.xy, own.low.xy)) || any(greaterThan(at.xy, own.high.xy))) return;
  vec2 off = abs(fract((at.xy - own.low.xy) / (own.high.xy - own.low.xy) * parts) - .5);
  hit.of = max(off.x, off.y) > .475 ? frame : pane;
}
// What comes from the side of the room that the camera never sees: more windows. It makes a room friendly.
Pane behind(vec3 low, vec3 high) { return Pane(vec3(low.x, .6, high.z), vec3(high.x, high.y, high.z)); }

// A ray towards the light, how far it must come without meeting anything, and what it brings. A sunbeam has to come through a window.
struct Beam { vec3 ray; float most; vec3 light; int through; };

Beam towardsSun(vec3 facing) {
  vec3 ray = normalize(sunOf() + .006 * anywhere());
  return Beam(ray, 90., sunshine() * max(0., dot(ray, facing)) / pi, pane);
}
Beam towardsLamp(vec3 at, vec3 facing) {
  Beam beam = Beam(vec3(0, 1, 0), 0., vec3(0), -1);
  when (panes() > 0) {
    Pane own = paneOf(min(panes() - 1, int(dice() * float(panes()))));
    vec3 size = own.high - own.low, to = own.low + size * vec3(dice(), dice(), dice()) - at, flat_ = vec3(lessThan(size, vec3(.001)));
    float far = length(to), area = dot(flat_, size.yzx * size.zxy); vec3 ray = to / far;
    beam = Beam(ray, far - .02, outside(ray) * max(0., dot(ray, facing)) * abs(dot(ray, flat_)) * area / max(.3, far * far) / pi * float(panes()), -1);
  }
  when (bulbs() > 0) {
    int n = min(bulbs() - 1, int(dice() * float(bulbs()))); vec4 own = bulbOf(n);
    vec3 to = own.xyz + own.w * .9 * anywhere() - at; float far = length(to); vec3 ray = to / far;
    beam = Beam(ray, far - own.w * 2.1, bulbLight(n) * own.w * own.w * max(0., dot(ray, facing)) / max(.01, far * far) * float(bulbs()), -1);
  }
  return beam;
}

vec3 followed(vec3 from, vec3 ray, out float far) {
  vec3 seen = vec3(0), left = vec3(1); bool isDirect = true, isOn = true;
  for (int n = 0; n < throws && isOn; n++) {
    Beam beam = Beam(ray, 90., vec3(0), -1); Hit own; bool isMirror = false;
    // One call of `things` for all kinds of rays: each is copied into the program, which takes long to build.
    for (int kind = 0; kind < (sunshine().x > 0. ? 3 : 2) && isOn; kind++) {
      Hit hit = Hit(beam.most, vec3(0), -1); things(hit, from, beam.ray);
      when (kind == 0) {
        own = hit; from += ray * hit.far;
        if (n == 0) far = hit.far + (hit.of == pane ? 25. : 0.);
        Skin skin = skinOf(hit, from, ray);
        if (isDirect || hit.of > bulb) seen += left * (isDirect ? n == 0 ? skin.glow : min(skin.glow, .35) : min(skin.glow, 1.5));
        isOn = hit.of > bulb; from += hit.facing * .002;
        isMirror = dice() < skin.gloss * (.05 + .95 * pow(1. - abs(dot(ray, hit.facing)), 5.));
        if (!isMirror) left *= skin.colour;
        beam = towardsLamp(from, hit.facing);
      }
      when (kind > 0) {
        if (hit.of == beam.through && !isMirror) seen += left * min(beam.light, n == 0 ? 12. : 1.5);
        beam = towardsSun(own.facing);
      }
    }
    isDirect = isMirror && n == 0;
    ray = normalize(isMirror ? reflect(ray, own.facing) + .16 * anywhere() : own.facing + .999 * anywhere());
  }
  return seen;
}

vec4 shade(vec3 ray) {
  state = mixed(floatBitsToUint(ray.x) ^ mixed(floatBitsToUint(ray.y) + uint(turn) * 977u));
  vec4 sum = vec4(0);
  for (int i = 0; i < looks; i++) { float far; vec3 seen = followed(vec3(0, eyes, 0), normalize(ray + .0004 * anywhere()), far); sum += vec4(seen, far); }
  return sum / float(looks);
}
