// A hall with a window as high as itself, bent around it. A place tells what is seen through the window (`view`), what stands in the
// hall (`things`), what all is made of (`skinOf`), and where its lamps are.
#include forms

// The window's bays are so wide, with struts of half that width between them; an arch is lower at its sides.
uniform float bay, aside, strut, arch;

struct Skin { vec3 colour; float gloss; vec3 glow; };
struct Lamp { vec3 at; float size; vec3 light; };
const int wall = 0, ground_ = 1, ceiling = 2;

vec3 view(vec3 ray);
void things(inout Hit hit, vec3 from, vec3 ray);
Skin skinOf(Hit hit, vec3 at);
int lamps(); Lamp lampOf(int n);
// The window's light on all within, its lower and upper edge, and how high the hall is.
vec3 daylit(); vec3 edges();

// The wall is a drum around a point behind the camera.
const float round_ = 11., behind = 3.4;
float aroundAt(vec3 at) { return atan(at.x, behind - at.z) * round_; }

// How far within the window's opening something on the wall is; in its frame less than nothing.
float opening(vec3 at) {
  float off = abs(fract((aroundAt(at) + aside) / bay) - .5) * bay, half_ = bay / 2.;
  return min(half_ - strut - off, min(at.y - edges().x, edges().y - arch * pow(off / half_, 3.) - at.y));
}
void drum(inout Hit hit, vec3 from, vec3 ray, float wide, float low, float high, int of) {
  vec2 to = from.xz - vec2(0, behind); float a = dot(ray.xz, ray.xz), b = dot(to, ray.xz);
  float far = (-b + sqrt(max(0., b * b - a * (dot(to, to) - wide * wide)))) / a, y = from.y + ray.y * far;
  if (far < hit.far && y > low && y < high) hit = Hit(far, vec3(-(to + ray.xz * far) / wide, 0).xzy, of);
}
void inside(inout Hit hit, vec3 from, vec3 ray) {
  drum(hit, from, ray, round_, -9., 99., wall);
  float level = ((ray.y < 0. ? 0. : edges().z) - from.y) / ray.y;
  if (level > 1e-3 && level < hit.far) hit = Hit(level, vec3(0, -sign(ray.y), 0), ray.y < 0. ? ground_ : ceiling);
  things(hit, from, ray);
}

vec3 lightOn(vec3 at, vec3 facing) {
  // The window is so wide that only the way to its nearest part counts.
  vec2 out_ = normalize(at.xz - vec2(0, behind) + vec2(0, -.01)); float near = max(.05, round_ - length(at.xz - vec2(0, behind)));
  vec3 way = normalize(vec3(out_.x * near, edges().y * .45 - at.y, out_.y * near));
  float tall = edges().y - edges().x;
  vec3 sum = daylit() * (.1 + max(0., .15 + dot(facing, way))) * tall * tall / (tall * tall + near * near * 1.6);
  for (int i = 0; i < lamps(); i++) {
    Lamp own = lampOf(i); vec3 to = own.at - at; float far = length(to);
    sum += own.light * (.12 + max(0., dot(facing, to / far))) / (far * far + own.size * own.size);
  }
  return sum;
}

vec4 shade(vec3 ray) {
  state = mixed(floatBitsToUint(ray.x) ^ mixed(floatBitsToUint(ray.y) + uint(turn) * 977u));
  vec3 eye = vec3(0, eyes, 0), seen = vec3(0); Hit hit = Hit(90., vec3(0), -1);
  inside(hit, eye, ray);
  vec3 at = eye + ray * hit.far, through = ray; float open = hit.of == wall ? opening(at) : -1., share = 1.;
  // A polished floor shows the window once more, and the glass a little of the lamps.
  Skin skin = Skin(vec3(0), 1., vec3(0)); if (open <= 0.) skin = skinOf(hit, at);
  vec3 way = reflect(ray, hit.facing), rough = way + (open > 0. ? 0. : .05) * anywhere() * vec3(.4, 1, .4);
  float mirror = skin.gloss * (.04 + .96 * pow(1. - abs(dot(ray, hit.facing)), 5.));
  if (open <= 0.) {
    Hit next = Hit(90., vec3(0), -1); drum(next, at, rough, round_, -9., 99., wall);
    vec3 there = at + rough * next.far;
    through = normalize(there - eye); share = mirror * smoothstep(0., .1, opening(there));
    seen = skin.glow + skin.colour * lightOn(at + hit.facing * .01, hit.facing);
    // What frames a bright window shines at its edge.
    if (hit.of == wall) seen += skin.colour * daylit() * exp(open * 22.);
  }
  for (int i = 0; i < lamps(); i++) {
    Lamp own = lampOf(i); vec3 to = own.at - at; float off = length(to - way * max(0., dot(to, way)));
    float wide = own.size + (open > 0. ? .01 : .09 * length(to));
    seen += mirror * own.light / (wide * wide) * .12 * smoothstep(wide * 1.3, wide * (open > 0. ? .8 : 0.), off);
  }
  when (share > .002) seen += share * view(through);
  return vec4(seen, hit.far + (open > 0. ? 4. : 0.));
}
