// What all places share. Lengths are metres; the camera is at the origin's 1.6 metres above the ground, and looks along -z.
// A place has a function `vec4 shade(vec3 ray)`: the light that comes along a ray, and how far away it comes from.

uniform float turn; // 0, 1, 2… for what changes from one look at a pixel to the next

const float eyes = 1.6;
const float pi = 3.14159265;

uint mixed(uint n) { n = (n ^ (n >> 15)) * 2246822519u; n ^= n >> 13; n *= 3266489917u; return n ^ (n >> 16); }
float chance(vec2 at) { uvec2 q = uvec2(ivec2(at)); return float(mixed(q.x * 1597334673u ^ q.y * 3812015801u)) / 4294967295.; }
float chance(vec3 at) { uvec3 q = uvec3(ivec3(at)); return float(mixed(q.x * 1597334673u ^ q.y * 3812015801u ^ q.z * 2798796415u)) / 4294967295.; }

// Soft hills between 0 and 1, and their slopes.
vec3 hills(vec2 at) {
  vec2 i = floor(at), f = at - i, u = f * f * f * (f * (f * 6. - 15.) + 10.), du = 30. * f * f * (f * (f - 2.) + 1.);
  float a = chance(i), b = chance(i + vec2(1, 0)), c = chance(i + vec2(0, 1)), d = chance(i + vec2(1, 1));
  return vec3(a + (b - a) * u.x + (c - a) * u.y + (a - b - c + d) * u.x * u.y, du * (vec2(b - a, c - a) + (a - b - c + d) * u.yx));
}

float noise(vec3 at) {
  vec3 i = floor(at), f = at - i; f = f * f * (3. - 2. * f);
  return mix(mix(mix(chance(i), chance(i + vec3(1, 0, 0)), f.x), mix(chance(i + vec3(0, 1, 0)), chance(i + vec3(1, 1, 0)), f.x), f.y),
    mix(mix(chance(i + vec3(0, 0, 1)), chance(i + vec3(1, 0, 1)), f.x), mix(chance(i + vec3(0, 1, 1)), chance(i + vec3(1, 1, 1)), f.x), f.y), f.z);
}

const mat2 turned = mat2(.8, .6, -.6, .8);

// Clouds, stones, grass: large forms with smaller ones on them. Between 0 and 1, mostly around a half.
float clouds(vec2 at, int depth) {
  float sum = 0., part = .5;
  for (int i = 0; i < depth; i++) { sum += part * hills(at).x; at = turned * at * 2.03 + 17.3; part *= .5; }
  return sum;
}
float clouds(vec3 at, int depth) {
  float sum = 0., part = .5;
  for (int i = 0; i < depth; i++) { sum += part * noise(at); at = at.zxy * 2.02 + vec3(7.1, 3.7, 11.9); part *= .5; }
  return sum;
}

// Mountains as rain has left them: rough above, smooth below.
float mountains(vec2 at, int depth) {
  float sum = 0., part = 1.; vec2 slope = vec2(0);
  for (int i = 0; i < depth; i++) { vec3 hill = hills(at); slope += hill.yz; sum += part * hill.x / (1. + dot(slope, slope)); part *= .5; at = turned * at * 2.; }
  return sum;
}

const vec3 molecules = vec3(5.8e-6, 13.5e-6, 33.1e-6);

// The sky's own light in a direction, with the sun in another: what molecules and haze scatter.
vec3 sky(vec3 ray, vec3 sun, float haze) {
  const float ground = 6371e3, top = 6431e3;
  float dust = 21e-6 * haze;
  ray = normalize(vec3(ray.x, max(ray.y, .002), ray.z));
  vec3 from = vec3(0, ground + 300., 0), near = vec3(0), hazy = vec3(0);
  float b = dot(from, ray), step = (-b + sqrt(b * b - dot(from, from) + top * top)) / 24.;
  vec2 passed = vec2(0);
  for (int i = 0; i < 24; i++) {
    vec3 at = from + ray * (float(i) + .5) * step;
    float high = length(at) - ground;
    vec2 here = exp(-high / vec2(8e3, 1.2e3)) * step;
    passed += here;
    float c = dot(at, sun), towards = (-c + sqrt(c * c - dot(at, at) + top * top)) / 10.;
    vec2 lit = vec2(0); bool isDark = false;
    for (int j = 0; j < 10; j++) {
      float up = length(at + sun * (float(j) + .5) * towards) - ground;
      isDark = isDark || up < -200.;
      lit += exp(-max(up, 0.) / vec2(8e3, 1.2e3)) * towards;
    }
    if (isDark) continue;
    vec2 all = lit + passed;
    // Ozone keeps the sky blue after sunset.
    vec3 left = exp(-(molecules * all.x + dust * 1.1 * all.y) - vec3(.65e-6, 1.88e-6, .085e-6) * all.x);
    near += left * here.x; hazy += left * here.y;
  }
  float mu = dot(ray, sun), g = .76;
  return 22. * (near * molecules * .0597 * (1. + mu * mu) + hazy * dust * .1194 * ((1. - g * g) * (1. + mu * mu)) / ((2. + g * g) * pow(1. + g * g - 2. * g * mu, 1.5)));
}

// What is left of the sun's light down here.
vec3 sunlight(vec3 sun) {
  float high = max(degrees(asin(clamp(sun.y, -1., 1.))), 0.);
  float air = 1. / (sin(radians(high)) + .15 * pow(high + 3.885, -1.253));
  return 20. * exp(-(molecules * 8e3 + 25e-6) * air) * smoothstep(-.02, .01, sun.y);
}

// A calm or windy surface of water, seen from far or near: which way it faces.
vec3 waves(vec2 at, float far, float wind) {
  vec2 slope = vec2(clouds(at * vec2(.5, 1.4), 5), clouds(at * vec2(.5, 1.4) + 55., 5)) - .48;
  return normalize(vec3(slope.x, 1. / (wind * 2. / (1. + far * .02)), slope.y));
}
float mirrored(vec3 ray, vec3 facing) { return .02 + .98 * pow(1. - clamp(-dot(ray, facing), 0., 1.), 5.); }

// Stars, and the moon with its seas. `moon` is where it stands.
vec3 stars(vec3 ray, float density) {
  vec3 at = ray * 220.; vec3 cell = floor(at); float own = chance(cell);
  float off = length(at - cell - .5 - .3 * (vec3(chance(cell + 3.), chance(cell + 5.), chance(cell + 9.)) - .5));
  float bright = pow(chance(cell + 17.), 12.) * 6. + .12;
  return mix(vec3(1, .85, .7), vec3(.75, .85, 1), chance(cell + 31.)) * bright * smoothstep(.22, .05, off) * step(1. - density, own);
}
vec3 moonAt(vec3 ray, vec3 moon, float size) {
  float off = acos(clamp(dot(ray, moon), -1., 1.)) / size;
  vec3 side = normalize(cross(moon, vec3(0, 1, 0)));
  vec2 at = vec2(dot(ray, side), dot(ray, cross(side, moon))) / size;
  return vec3(1, .97, .9) * smoothstep(1., .95, off) * (.55 + .6 * smoothstep(.62, .42, clouds(at * 2.1 + 3.7, 5)));
}

// Our galaxy from within: a band of countless stars across the sky, brightest at its heart, with dark dust before it. `pole` is at a
// right angle to the band.
vec3 milkyWay(vec3 ray, vec3 pole, vec3 heart) {
  float off = dot(ray, normalize(pole)), bulge = exp(-3.2 * (1. - dot(ray, normalize(heart))));
  vec3 at = ray * 9. + 40.;
  float cloudy = clouds(at, 6), dust = smoothstep(.36, .66, clouds(at * 1.4 + 9., 7) + .17 * exp(-off * off * 300.) - .04);
  float band = exp(-off * off / (.012 + .022 * bulge)) * (.35 + 1.3 * cloudy * cloudy) * (.3 + 1.5 * bulge);
  vec3 colour = mix(vec3(.62, .74, 1.), vec3(1., .8, .58), clamp(bulge * 1.2 * exp(-off * off * 40.), 0., 1.));
  vec3 glowing = vec3(1., .22, .34) * smoothstep(.66, .8, clouds(at * 2. + 3., 4)) * .5;
  return .16 * band * (.6 + .8 * chance(floor(ray * 800.))) * (colour + glowing) * (1. - .88 * dust * exp(-off * off * 30.));
}
