// Mountains beyond a lake, seen from its shore.
uniform float seed, sunX, sunY, high, season;

float land(vec2 at, int depth) {
  float far = length(at);
  float own = mountains(at / 1400. + seed * 31., depth);
  return 1150. * high * own * smoothstep(300., 3200., far) * (.55 + .75 * smoothstep(1500., 7000., far)) - 310.;
}

vec3 lit(vec3 colour, vec3 facing, vec3 sun, float open) {
  vec3 above = sky(vec3(0, 1, 0), sun, 1.) * 3.1, around = sky(normalize(vec3(-sun.x, .15, -sun.z)), sun, 1.) * 1.5;
  return colour * (sunlight(sun) * max(0., dot(facing, sun)) * open * .32 + above * (.5 + .5 * facing.y) * .6 + around * .5 * (.5 + .5 * dot(facing, normalize(vec3(-sun.x, .2, -sun.z)))));
}

vec3 heaven(vec3 ray, vec3 sun) {
  vec3 seen = sky(ray, sun, 1.);
  float cover = clouds(ray.xz / (ray.y + .12) * 1.4 + seed, 8);
  vec3 bright = sky(normalize(vec3(sun.x, .12, sun.z)), sun, 1.) * 1.1 + sunlight(sun) * .03;
  seen = mix(seen, mix(bright, seen * 1.3, smoothstep(.55, .9, cover)), smoothstep(.5, .78, cover) * smoothstep(0., .12, ray.y) * .75);
  return seen + sunlight(sun) * 6. * smoothstep(.99992, .99997, dot(ray, sun));
}

// Pebbles and wet sand, down to the water.
vec4 shore(vec3 ray, vec3 sun) {
  float far = eyes / -ray.y; vec2 at = ray.xz * far;
  float edge = -7.5 + 1.2 * sin(at.x * .35 + seed) + 1.6 * (clouds(at * .5 + seed, 4) - .5);
  if (at.y < edge) return vec4(0, 0, 0, -1);
  float e = .004 + far * .0008;
  float s = 1.; vec2 own = at * 9.; vec2 cell = floor(own); float near = 9., tint = 0.; vec2 way = vec2(0);
  for (int y = -1; y < 2; y++) for (int x = -1; x < 2; x++) {
    vec2 c = cell + vec2(x, y); vec2 d = own - c - .2 - .6 * vec2(chance(c), chance(c + 41.)); float r = length(d * vec2(1., 1.25)) / (.45 + .5 * chance(c + 7.));
    if (r < near) { near = r; tint = chance(c + 13.); way = d; }
  }
  float stone = smoothstep(1., .75, near);
  vec3 facing = normalize(vec3(way.x * 1.1 * stone, 1., way.y * 1.1 * stone));
  vec3 colour = mix(vec3(.075, .065, .055), mix(vec3(.13, .12, .11), vec3(.34, .31, .28), tint * tint), stone) * (.8 + .4 * clouds(at * 40., 3));
  colour = mix(colour, vec3(.8), season * smoothstep(.42, .55, clouds(at * 1.3 + 5., 5) + .25 * facing.y - .2));
  float wet = smoothstep(edge + 1.1, edge, at.y);
  vec3 seen = lit(colour * mix(1., .42, wet), facing, sun, .85);
  return vec4(mix(seen, heaven(reflect(ray, normalize(facing + vec3(0, 3, 0))), sun), wet * .12), far);
}

vec4 shade(vec3 ray) {
  vec3 sun = normalize(vec3(sunX, sunY, -1)), from = vec3(0, eyes, 0), to = ray;
  float near = 0., shine = 1.;
  if (ray.y < 0.) {
    vec4 ground = shore(ray, sun);
    if (ground.w > 0.) return ground;
    near = eyes / -ray.y;
    vec3 facing = waves(ray.xz * near, near, .03);
    to = reflect(ray, facing); to.y = abs(to.y);
    shine = mirrored(ray, facing); from = ray * near;
  }
  vec3 seen = heaven(to, sun); float far = 400.; bool isLand = false;
  for (int i = 0; i < 320 && far < 14000.; i++) {
    vec3 at = from + to * far; float up = at.y - land(at.xz, 9);
    if (up < .0008 * far) { isLand = true; break; }
    if (at.y > 1900.) break;
    far += max(up * .35, .6 + far * .0006);
  }
  if (isLand) {
    vec3 at = from + to * far; float e = max(1., far * .0012), here = land(at.xz, 13);
    vec3 facing = normalize(vec3(here - land(at.xz + vec2(e, 0), 13), e, here - land(at.xz + vec2(0, e), 13)));
    float open = 1., along = 20.;
    for (int i = 0; i < 48; i++) { vec3 w = at + sun * along; float up = w.y - land(w.xz, 8); open = min(open, 12. * up / along); if (open < 0. || w.y > 1900.) break; along += max(12., up * .6); }
    float rough = clouds(at.xz * .02, 5);
    vec3 colour = mix(vec3(.1, .085, .075), vec3(.22, .19, .17), rough);
    colour = mix(colour, mix(vec3(.014, .026, .012), vec3(.045, .06, .02), clouds(at.xz * .06, 4)), smoothstep(.55, .75, facing.y + .25 * (rough - .5)) * smoothstep(620., 360., at.y + 200. * (rough - .5)));
    colour = mix(colour, vec3(.85), smoothstep(.45, .65, facing.y + .2 * (rough - .5)) * smoothstep(420. - 420. * season, 760. - 640. * season, at.y + 260. * (rough - .5)));
    vec3 haze = 1. - exp(-far * (.00003 + .00005 * exp(-at.y / 160.)) * vec3(.8, .92, 1));
    seen = lit(colour, facing, sun, clamp(open, 0., 1.)) * (1. - haze) + sky(normalize(vec3(to.x, .03, to.z)), sun, 1.) * haze;
  }
  if (near > 0.) seen = mix(vec3(.004, .016, .02) * sky(vec3(0, 1, 0), sun, 1.) * 14., seen, shine);
  return vec4(seen, near > 0. ? near : 5000.);
}
