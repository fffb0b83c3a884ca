// A football ground, seen from its grass: stands full of people, a roof, floodlights.
uniform float night, seed, sunX, sunY, team, aside;

vec3 sunAt() { return normalize(vec3(sunX, sunY, -.6)); }

vec3 heaven(vec3 ray) {
  if (night > .5) return vec3(.006, .010, .022) + vec3(.03, .034, .04) * exp(-max(0., ray.y) * 5.);
  vec3 open = sky(ray, sunAt(), .8); float cover = clouds(ray.xz / (ray.y + .15) * 1.1 + seed, 7);
  return mix(open, vec3(1.25, 1.22, 1.2) * dot(open, vec3(.5)), .8 * smoothstep(.48, .72, cover));
}

vec3 spectator(vec2 at) {
  vec2 own = floor(at), in_ = fract(at) - .5; float kind = chance(own + seed), fan = clouds(own * .05 + seed, 3);
  vec3 club = team < .5 ? vec3(.42, .035, .04) : team < 1.5 ? vec3(.03, .09, .34) : vec3(.55, .42, .05);
  vec3 shirt = kind < .25 + .8 * smoothstep(.4, .6, fan) ? club : kind < .5 ? vec3(.36, .35, .34) : kind < .8 ? vec3(.05, .06, .09) : vec3(.16, .2, .26);
  if (chance(own + 71.) > .93) return vec3(.10, .11, .13);
  return in_.y > .18 && abs(in_.x) < .22 ? mix(vec3(.45, .28, .19), vec3(.09, .05, .035), chance(own + 9.)) : abs(in_.x) < .4 ? shirt : vec3(.03);
}

// A stand rises behind a line on the ground. `across` runs along it, `away` from the pitch.
bool stand(vec3 ray, vec2 away, float far, inout vec4 seen) {
  vec2 along = vec2(-away.y, away.x); float run = dot(ray.xz, away), slope = .58, lifted = 1.2;
  if (run < .01) return false;
  float t = (far * slope + eyes - lifted) / (run * slope - ray.y); vec3 at = ray * t + vec3(0, eyes, 0); float back = dot(at.xz, away) - far, x = dot(at.xz, along);
  float front = far / run, high = eyes + ray.y * front, x0 = dot(ray.xz * front, along);
  float light = night > .5 ? .55 : .75; vec3 tone = night > .5 ? vec3(.9, .96, 1.05) : vec3(1);
  if (high > 0. && high < lifted) {
    float board = floor(x0 / 7.); float own = chance(vec2(board, seed)); vec3 colour = own < .35 ? vec3(.02, .05, .2) : own < .6 ? vec3(.5, .52, .55) : own < .8 ? vec3(.35, .02, .03) : vec3(.02, .16, .12);
    seen = vec4(colour * (.7 + 1.1 * smoothstep(.47, .5, clouds(vec2(x0 * 1.3, high * 2.), 3)) * step(abs(high - .6), .3)) * mix(.7, 1.3, night), front); return true;
  }
  // The roof's edge carries the floodlights.
  float roof = (far + 9.) / run, up = eyes + ray.y * roof, xr = dot(ray.xz * roof, along);
  if (up > 21.5 && up < 23.4) {
    vec2 lamp = vec2(fract(xr / 2.1) - .5, (up - 22.4) / 2.1); bool isLamp = length(lamp) < .25 && fract(xr / 21.) < .72;
    seen = vec4(isLamp && night > .5 ? vec3(26, 27.5, 30) : isLamp ? vec3(1.4) : vec3(.22) * light, roof); return true;
  }
  if (t > 0. && back > 0. && back < 30. && at.y < 23.) {
    bool isStair = abs(fract(x / 13.) - .5) > .475, isTier = abs(back - 13.) < .9;
    float shade_ = mix(1., .38, smoothstep(12., 24., back)) * light;
    seen = vec4((isTier ? vec3(.35) : isStair ? vec3(.3) : spectator(vec2(x / .55, back / .8))) * tone * shade_, t); return true;
  }
  if (eyes + ray.y * (far + 30.) / run < 26. && ray.y > 0. && up < 21.5) { seen = vec4(vec3(.03, .032, .036) * light * 2., far + 20.); return true; }
  return false;
}

vec4 shade(vec3 ray) {
  vec4 seen = vec4(heaven(ray), 4000.), met; float nearest = 1e5;
  if (stand(ray, normalize(vec2(aside, -1)), 58., met)) { seen = met; nearest = met.w; }
  float down = ray.y < 0. ? eyes / -ray.y : 1e5;
  if (down < nearest) {
    vec3 at = ray * down; vec2 own = mat2(1, aside, -aside, 1) * at.xz * inversesqrt(1. + aside * aside);
    float mown = smoothstep(-.15, .15, sin(own.y * .57 + seed)), blades = clouds(at.xz * vec2(28., 9.), 4) * exp(-down * .04) + .5 * (1. - exp(-down * .04));
    vec3 grass = mix(vec3(.062, .11, .03), vec3(.092, .155, .045), mown) * (.45 + 1.1 * blades) * (.85 + .3 * clouds(at.xz * .3, 4));
    float line = max(smoothstep(.09, .05, abs(own.y + 26.)), smoothstep(.09, .05, abs(length(own - vec2(2., -26.)) - 9.15)));
    grass = mix(grass, vec3(.62), line * .9);
    seen = vec4(grass * (night > .5 ? vec3(1.15, 1.2, 1.22) : sunlight(sunAt()) * .10 * sunAt().y + .35 * sky(vec3(0, 1, 0), sunAt(), .8) * 3.), down);
  }
  float haze = 1. - exp(-min(seen.w, 90.) * mix(.0008, .0014, night));
  return vec4(mix(seen.rgb, night > .5 ? vec3(.10, .115, .14) : vec3(.6, .66, .74), haze), seen.w);
}
