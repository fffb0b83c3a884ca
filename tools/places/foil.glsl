// The digits 0 to 9 as balloons of golden foil, four in a row. PART 1 tells what they cover.
uniform float seed;

float line(vec2 at, vec2 a, vec2 b) { vec2 to = b - a; return length(at - a - to * clamp(dot(at - a, to) / dot(to, to), 0., 1.)); }
// A piece of an ellipse around `middle`, from one angle over the next; counted from the right, upwards.
float bow(vec2 at, vec2 middle, vec2 size, float begin, float end) {
  float near = 9.;
  for (int i = 0; i < 24; i++) {
    vec2 turns = radians(mix(vec2(begin), vec2(end), vec2(i, i + 1) / 24.));
    near = min(near, line(at, middle + size * vec2(cos(turns.x), sin(turns.x)), middle + size * vec2(cos(turns.y), sin(turns.y))));
  }
  return near;
}
// How far a point is from the middle line of a digit, which is 2 high and 1.1 wide.
float digit(int n, vec2 at) {
  if (n == 0) return bow(at, vec2(0), vec2(.46, .8), 0., 360.);
  if (n == 1) return min(line(at, vec2(.1, .8), vec2(.1, -.8)), line(at, vec2(.1, .8), vec2(-.26, .5)));
  if (n == 2) return min(min(bow(at, vec2(0, .38), vec2(.44, .42), 165., -35.), line(at, vec2(.36, .14), vec2(-.42, -.8))), line(at, vec2(-.42, -.8), vec2(.46, -.8)));
  if (n == 3) return min(bow(at, vec2(0, .4), vec2(.4, .4), 150., -90.), bow(at, vec2(0, -.4), vec2(.44, .4), 90., -150.));
  if (n == 4) return min(min(line(at, vec2(.2, .8), vec2(.2, -.8)), line(at, vec2(.2, .8), vec2(-.48, -.28))), line(at, vec2(-.48, -.28), vec2(.5, -.28)));
  if (n == 5) return min(min(line(at, vec2(.4, .8), vec2(-.32, .8)), line(at, vec2(-.32, .8), vec2(-.36, .12))), bow(at, vec2(-.02, -.28), vec2(.46, .52), 132., -140.));
  if (n == 7) return min(line(at, vec2(-.44, .8), vec2(.44, .8)), line(at, vec2(.44, .8), vec2(-.12, -.8)));
  if (n == 8) return min(bow(at, vec2(0, .42), vec2(.36, .38), 0., 360.), bow(at, vec2(0, -.38), vec2(.44, .42), 0., 360.));
  if (n == 9) at = -at;
  return min(bow(at, vec2(0, -.34), vec2(.43, .46), 0., 360.), bow(at, vec2(.32, -.3), vec2(.75, 1.1), 180., 98.));
}

const float thick = .2;

// What foil mirrors: a bright room, its windows, and dark corners.
vec3 roomAt(vec3 ray) {
  vec2 off = abs(ray.xy - vec2(-.42, .5)), other = abs(ray.xy - vec2(.62, .1));
  float window = smoothstep(.26, .18, max(off.x, off.y * .8)) + .5 * smoothstep(.16, .08, max(other.x, other.y * .35));
  return vec3(.16) + .75 * smoothstep(-.5, .75, ray.y + .2 * sin(ray.x * 5.)) + 3.2 * window;
}

vec4 shade(vec3 ray) {
  vec2 at = (ray.xy / -ray.z * 1.15 + .5) * vec2(4, 3); vec2 own = floor(at); int n = int(own.x) + 4 * (2 - int(own.y));
  at = (at - own - .5) * vec2(1.8, 2.4);
  if (n > 9) return vec4(0, 0, 0, 4);
  float off = digit(n, at); vec2 e = vec2(.004, 0);
  if (off > thick + .02) return vec4(0, 0, 0, 4);
#if PART
  return vec4(vec3(.6), 4);
#endif
  vec2 slope = vec2(digit(n, at + e.xy) - digit(n, at - e.xy), digit(n, at + e.yx) - digit(n, at - e.yx)) / .008;
  float out_ = min(off / thick, 1.), seam = smoothstep(.35, 1., out_);
  // Foil is creased along its seam.
  vec2 along = vec2(-slope.y, slope.x); float crease = noise(vec3(at * 17. - slope * off * 13., seed + float(n))) - .5;
  vec3 facing = normalize(vec3(slope * pow(out_, 1.6) * .98 + along * crease * seam * 1.1, sqrt(max(.03, 1. - pow(out_, 3.2)))));
  vec3 gold = vec3(1., .66, .25), light = roomAt(reflect(vec3(0, 0, -1), facing));
  return vec4(gold * light * (off > thick ? .6 : 1.) * mix(vec3(1), gold, .35), 4);
}
