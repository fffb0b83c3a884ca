// A concert, seen from the crowd: lamps above the stage throw beams through haze, and heads stand dark before them.
uniform float seed, first, second, third, screen, bright;

const float edge = 15.;

vec3 hue(float turn_) { return pow(clamp(.5 + .62 * cos(2. * pi * (turn_ + vec3(0, .33, .67))), 0., 1.), vec3(1.6)) + .02; }
vec3 tintOf(int n) { return n % 3 == 0 ? hue(first) : n % 3 == 1 ? hue(second) : mix(hue(third), vec3(1, .92, .8), .5); }
vec3 lampOf(int n) { float row = float(n % 2); return vec3((float(n) - 6.5) * 1.15 + .3 * chance(vec2(n, seed)), 6.1 + 1.3 * row, -edge - 1.5 - 2.5 * row); }
vec3 aimOf(int n) { return normalize(vec3((chance(vec2(n, seed + 2.)) - .5) * 2.2 - .08 * (float(n) - 6.5), -.55 - .5 * chance(vec2(n, seed + 3.)), .35 + .9 * chance(vec2(n, seed + 4.)))); }

// Light that haze throws towards the camera, where a ray passes a beam: the nearer and the narrower, the more.
vec3 beams(vec3 from, vec3 ray, float most) {
  vec3 sum = vec3(0);
  for (int n = 0; n < 14; n++) {
    vec3 lamp = lampOf(n), aim = aimOf(n), off = from - lamp;
    float b = dot(ray, aim), d = dot(ray, off), e = dot(aim, off), part = 1. - b * b;
    float along = max(0., (e - b * d) / max(.001, part)), far = clamp(along * b - d, 0., most);
    vec3 near = from + ray * far - lamp - aim * along;
    float wide = .10 + along * .055, haze = .55 + .9 * clouds((from + ray * far) * .55 + seed, 4);
    sum += tintOf(n) * exp(-dot(near, near) / (wide * wide)) * haze * inversesqrt(max(part, .03)) / (wide * 9.) * exp(-along * .07);
  }
  return sum;
}

// Heads and raised hands, some with a phone held up.
vec4 crowd(vec3 ray) {
  for (int row = 0; row < 7; row++) {
    float far = 7.2 + 1.05 * float(row), wide = .62, x = ray.x / -ray.z * far + .31 * float(row), y = eyes + ray.y / -ray.z * far;
    for (int side = -1; side < 2; side++) {
      float n = floor(x / wide) + float(side); vec2 own = vec2(n, float(row) + seed * 13.), at = vec2(x - (n + .5 + .5 * (chance(own) - .5)) * wide, y - 1.48 - .22 * chance(own + 5.));
      float head = length(at / vec2(.095, .125)), body = length((at + vec2(0, .42)) / vec2(.27, .27)); float hand = chance(own + 9.);
      vec2 arm = at - vec2(.2 + .08 * (at.y - .2), .2); bool isArm = hand > .74 && abs(arm.x) < .038 && at.y > -.3 && at.y < .48;
      vec2 phone = at - vec2(.215, .54);
      if (hand > .9 && abs(phone.x) < .045 && abs(phone.y) < .08) return vec4(vec3(.8, .95, 1.2) * 1.6, far);
      if (head < 1. || body < 1. || isArm || at.y < -.42) {
        float rim = smoothstep(.72, 1., min(head, body)) * smoothstep(-.4, .1, at.y);
        return vec4(vec3(.006) + .012 * hue(second) + (tintOf(int(n) + 30) * .5 + .1) * rim * .16, far);
      }
    }
  }
  return vec4(0, 0, 0, -1);
}

vec4 shade(vec3 ray) {
  vec3 from = vec3(0, eyes, 0); vec4 near = crowd(ray);
  if (near.w > 0.) return vec4(near.rgb + beams(from, ray, near.w) * .5 * bright, near.w);
  float down = eyes / max(1e-4, -ray.y);
  if (ray.y < 0. && down < 7.2) {
    vec3 at = ray * down; float wet = clouds(at.xz * 1.7, 5);
    vec3 up = reflect(ray, normalize(vec3(.10 * (wet - .5), 1, .12 * (clouds(at.xz * 2. + 9., 4) - .5))));
    return vec4(vec3(.045) * (hue(first) + hue(second) + .3) * (.5 + wet) + beams(at, up, 40.) * .16 * smoothstep(.4, .65, wet), down);
  }
  // The stage with its screen, and lamps that look at the crowd.
  float back = (edge + 6.) / -ray.z; vec3 at = from + ray * back;
  vec3 seen = vec3(.006, .006, .01);
  float show = smoothstep(4.4, 4.2, abs(at.x)) * smoothstep(1.9, 2.1, at.y) * smoothstep(6.4, 6.2, at.y);
  seen += show * screen * mix(hue(first), hue(second), clouds(at.xy * .5 + seed, 3)) * (.25 + 1.2 * smoothstep(.42, .7, clouds(at.xy * vec2(.7, .4) + seed * 3., 4)));
  if (at.y < 1.9) seen += .04 * hue(second) * exp(-abs(at.x) * .2);
  for (int n = 0; n < 14; n++) {
    vec3 to = lampOf(n) - from; float off = length(cross(ray, normalize(to))) * length(to);
    seen += tintOf(n) * (smoothstep(.13, .11, off) * 26. + .05 / (.05 + off * off)) * (.35 + .65 * chance(vec2(n, seed + 6.)));
  }
  // A row of warm lamps along the edge of the stage.
  vec2 row = vec2(fract(at.x / 1.1) - .5, (at.y - 2.05) / 1.1); seen += vec3(1, .62, .3) * smoothstep(.11, .08, length(row)) * 9. * step(abs(at.x), 8.);
  vec3 fog = (hue(first) + hue(second)) * .05 * exp(-max(0., at.y - 1.5) * .22) * (.5 + clouds(ray * 7. + seed, 5));
  return vec4((seen + fog + beams(from, ray, back)) * bright, edge);
}
