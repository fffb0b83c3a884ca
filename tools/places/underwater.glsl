// The floor of a clear sea, as divers see it. `deep` is how much water there is above the camera.
uniform float seed, deep, reef, shoal, sunX;

// What a metre of water takes of the light, and what it throws back.
const vec3 taken = vec3(.30, .095, .06), thrown = vec3(.005, .0125, .023);

vec3 sun() { return normalize(vec3(sunX, 1, -.35)); }
vec3 daylight(float up) { return 20. * exp(-vec3(.24, .062, .034) * max(deep - up, 0.)); }

// Where the light falls that goes through a point: all along a shaft it is the same.
vec2 shaft(vec3 at) { vec3 s = sun(); return at.xz - s.xz / s.y * at.y; }

// The net of light below waves.
float net(vec2 at) {
  at = at * 2. + 1.1 * vec2(clouds(at * .9 + seed, 3), clouds(at * .9 + 50., 3));
  float one = abs(clouds(at, 3) - .46), two = abs(clouds(turned * at * 1.3 + 20., 3) - .46);
  return .6 + .9 * exp(-one * 22.) + .7 * exp(-two * 18.);
}

// Round corals, side by side: how far away the next is.
float heads(vec3 at, float size) {
  vec2 own = at.xz / size, cell = floor(own); float near = 9.;
  for (int y = -1; y < 2; y++) for (int x = -1; x < 2; x++) {
    vec2 c = cell + vec2(x, y), middle = (c + .2 + .6 * vec2(chance(c), chance(c + 41.))) * size;
    float r = size * (.2 + .45 * chance(c + 7.));
    near = min(near, length(vec3(at.x - middle.x, at.y * .8, at.z - middle.y)) - r);
  }
  return near;
}

// How high the rocks are, with a lane of sand between them.
float ground(vec2 at) {
  float side = abs(at.x + .7 * sin(at.y * .4 + seed)) - 1.3 - .05 * at.y;
  float rocks = smoothstep(.2, 3.4, side + 2.2 * (clouds(at * .45 + seed * 7., 3) - .5));
  return reef * rocks * (.5 + 2.6 * clouds(at * .35 + seed * 3., 3)) * smoothstep(-2.5, -5., at.y);
}

// Corals on rocks, sand between them.
float bottom(vec3 at) {
  float up = ground(at.xz), own = at.y + eyes - up;
  if (own > 1.2) return own - .7;
  float grown = smoothstep(.05, .4, up);
  float sand = own - .03 * clouds(at.xz * vec2(1., 3.) + 8., 3);
  if (grown <= 0.) return sand;
  vec3 there = vec3(at.x, own, at.z);
  float corals = min(heads(there, .8), heads(there + 5., .35));
  return min(sand, mix(sand, corals, grown)) - grown * .22 * (clouds(at * 3.5, 5) - .4);
}

vec3 coral(vec3 at) {
  float kind = clouds(at * .9 + seed * 9., 2), fine = clouds(at * 9., 4);
  vec3 colour = mix(vec3(.2, .15, .08), vec3(.36, .27, .12), smoothstep(.35, .5, kind));
  colour = mix(colour, vec3(.42, .17, .2), smoothstep(.55, .6, kind));
  colour = mix(colour, vec3(.26, .2, .4), smoothstep(.66, .7, kind));
  return colour * (.35 + 1.2 * fine);
}

// A shoal far off: silver sides, dark backs.
vec4 fish(vec3 ray) {
  for (int layer = 0; layer < 3; layer++) {
    float row = float(layer), far = 7.5 + 1.6 * row;
    vec2 at = ray.xy / -ray.z * far - vec2(-2.1 + .5 * row, 1.35 + .25 * sin(seed + row));
    float crowd = 1. - dot(at * vec2(.42, .95), at * vec2(.42, .95));
    if (crowd < 0.) continue;
    vec2 own = (at + vec2(0, .25 * sin(at.x * .9 + seed))) / vec2(.36, .17), cell = floor(own);
    if (chance(cell + seed * 13. + row * 70.) > .75 * crowd + .1) continue;
    vec2 off = (own - cell - .5 - .55 * (vec2(chance(cell + 3.), chance(cell + 5.)) - .5)) * vec2(.36, .17);
    off.y += off.x * .3 * (chance(cell + 9.) - .4);
    float x = off.x / .1, body = .028 * (1. - x * x), tail = .026 * smoothstep(.75, 1.35, x);
    if (abs(x) > 1.35 || abs(off.y) > max(body, tail)) continue;
    return vec4(mix(vec3(.5, .55, .55), vec3(.06, .08, .1), smoothstep(-.006, .012, off.y)), far);
  }
  return vec4(0);
}

vec4 shade(vec3 ray) {
  float far = .5, most = min(60., ray.y > 0. ? deep / ray.y : 60.); bool isFloor = false;
  for (int i = 0; i < 110 && far < most; i++) {
    float off = bottom(ray * far);
    if (off < .003 * far) { isFloor = true; break; }
    far += max(off * .6, .004 * far);
  }
  vec3 at = ray * far, seen = vec3(0), s = sun();
  vec4 swimmer = shoal > 0. ? fish(ray) : vec4(0);
  if (swimmer.w > 0. && swimmer.w < far) { far = swimmer.w; at = ray * far; seen = swimmer.rgb * daylight(at.y) * .2; }
  else if (isFloor) {
    float e = .01 + far * .002, here = bottom(at);
    vec3 facing = normalize(vec3(bottom(at + vec3(e, 0, 0)) - here, bottom(at + vec3(0, e, 0)) - here, bottom(at + vec3(0, 0, e)) - here));
    float isSand = smoothstep(.3, .05, ground(at.xz));
    vec3 colour = mix(coral(at), vec3(.5, .44, .34) * (.85 + .3 * clouds(at.xz * 14., 3)), isSand);
    seen = colour * daylight(at.y) * (.3 * max(0., dot(facing, s)) * net(shaft(at)) + .1 * (.6 + .4 * facing.y));
  } else if (far >= most && ray.y > 0.) {
    // The surface from below: a mirror, but for the waves that let the sky in.
    vec2 wave = at.xz * vec2(.35, .8);
    seen = daylight(deep) * (.03 + .3 * smoothstep(.5, .72, clouds(wave + seed, 5)));
  }
  // The water itself, with the shafts of light in it.
  vec3 water = vec3(0); float way = min(far, 45.) / 36., from = way * chance(gl_FragCoord.xy + turn * 17.);
  for (int i = 0; i < 36; i++) {
    vec3 there = ray * (from + float(i) * way);
    vec2 beam = shaft(there);
    float bright = .45 + 3.4 * smoothstep(.5, .72, clouds(beam * vec2(1.1, .5) + seed * 5., 3));
    water += daylight(there.y) * thrown * bright * exp(-taken * (from + float(i) * way)) * way;
  }
  seen = seen * exp(-taken * far) + water * mix(.3, 1.7, smoothstep(-.45, .45, ray.y + .25 * ray.x));
  // A diver's camera makes up for some of the lost red.
  return vec4(mix(seen, vec3(dot(seen, vec3(.2, .6, .2))), .16), far);
}
