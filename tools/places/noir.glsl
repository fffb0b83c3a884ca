// An office late at night: a street lamp throws its light through a blind or a window on the wall, and through smoke.
uniform float kind, lampX, lampY, lampZ, slats, seed;

const float wall = 6.2, side = 2.7;

// How much of the lamp gets through the window beside the camera, on its way to a place.
float passed(vec3 at, vec3 lamp) {
  float part = (sign(lamp.x) * side - at.x) / (lamp.x - at.x); vec3 through = at + (lamp - at) * part;
  vec2 own = vec2(through.z + 3.2, through.y - 2.2); vec2 frame = smoothstep(vec2(1.32, 1.18), vec2(1.3, 1.16), abs(own));
  float open = frame.x * frame.y * step(0., part);
  if (kind < .5) {
    float slat = abs(fract(through.y * slats) - .5), sag = .012 * sin(own.x * 2. + floor(through.y * slats));
    return open * smoothstep(.2, .28, slat + sag) * (abs(abs(own.x) - .6) < .012 ? .2 : 1.);
  }
  vec2 bars = abs(fract(own / vec2(.68, .66) + .5) - .5);
  return open * smoothstep(.035, .05, min(bars.x, bars.y));
}

vec4 shade(vec3 ray) {
  vec3 lamp = vec3(lampX, lampY, lampZ); float jitter = chance(ray.xy * 9e4 + turn * 71.);
  bool isFloor = ray.y < 0. && eyes / -ray.y < wall / -ray.z;
  float far = isFloor ? eyes / -ray.y : wall / -ray.z; vec3 at = ray * far + vec3(0, eyes, 0), facing = isFloor ? vec3(0, 1, 0) : vec3(0, 0, 1);
  float light = 0.;
  for (int i = 0; i < 12; i++) {
    vec3 own = lamp + .05 * (vec3(chance(vec3(ray.xy * 9e4, i)), chance(vec3(ray.yx * 9e4, i + 40)), chance(vec3(ray.xy * 7e4, i + 90))) - .5);
    light += passed(at, own) * max(0., dot(normalize(own - at), facing)) / 12.;
  }
  float colour = isFloor ? .12 * (.6 + .8 * clouds(vec2(at.x * 9., at.z * .8), 4)) : .34 * (.62 + .75 * clouds(at.xy * 1.1 + seed, 7)) * (.9 + .2 * clouds(at.xy * 22., 3));
  // Panels of wood below, with a rail that catches the light.
  if (!isFloor && at.y < 1.02) colour = .11 * (.7 + .6 * clouds(at.xy * vec2(14., 1.5), 4)) * (abs(fract(at.x / .62) - .5) > .46 || abs(at.y - .14) < .015 ? .45 : 1.) + .16 * smoothstep(.03, .01, abs(at.y - 1.));
  float bounced = .035 + .05 * exp(-length(at - vec3(.3 * lampX, 1.8, -wall)) * .6);
  float seen = colour * (light * 1.25 + bounced), smoke = 0.;
  for (int i = 0; i < 20; i++) {
    vec3 air = ray * far * (float(i) + jitter) / 20. + vec3(0, eyes, 0);
    vec3 drift = air * vec3(1.1, 1.5, 1.1) + vec3(seed, 0, 0);
    float thick = smoothstep(.36, .72, clouds(drift + 1.4 * clouds(drift * .9 + 20., 3), 4));
    smoke += passed(air, lamp) * (.25 + 1.5 * thick) * far / 20.;
  }
  return vec4(vec3(1, .985, .95) * (seen + smoke * .034), far);
}
