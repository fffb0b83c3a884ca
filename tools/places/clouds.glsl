// A sea of clouds, seen from a summit. By night the moon takes the sun's place.
// `level` is how high the clouds reach, `rough` how uneven they are, `rosy` how low the sun seems.
uniform float seed, sunX, sunY, level, rough, towers, peaks, snow, night, rosy;

const float thick = .022; // how much of the light a metre of cloud scatters

// How deep below their surface, in metres: rounded heaps on wide swells, with smaller heaps on them.
float within(vec3 at, int depth) {
  vec2 wide = at.xz / 5200. + seed * 7.3;
  float far = length(at.xz);
  float rise = hills(wide).x + .5 * hills(turned * wide * 2.3).x - .75;
  float tower = towers * smoothstep(.62, .95, hills(at.xz / 3100. + seed * 3.1).x) * smoothstep(5000., 16000., far);
  float deep = level + 260. * rise * rough + 1500. * tower - at.y;
  if (deep < -420. * rough || deep > 500.) return deep;
  float part = 165. * rough * smoothstep(-480. * rough, -60., deep); vec3 to = at / 760. + seed;
  for (int i = 0; i < depth; i++) {
    deep += part * (2.2 * abs(noise(to) * 2. - 1.) - .6);
    to = vec3(turned * to.xz, to.y).xzy * 2.13 + 5.7; part *= .47;
  }
  return deep;
}
float dense(float deep) { return thick * smoothstep(-8., 55., deep); }

float scattered(float mu, float g) { return (1. - g * g) / (4. * pi * pow(1. + g * g - 2. * g * mu, 1.5)); }

float land(vec2 at, int depth) {
  float far = length(at);
  return level - 700. + peaks * 2300. * mountains(at / 4300. + seed * 13., depth) * smoothstep(3500., 9000., far);
}

// The air up here is clean by day. Light that is scattered again and again makes it bluer near the horizon.
vec3 air(vec3 ray, vec3 sun) {
  vec3 once = sky(ray, sun, mix(.12, .45, rosy)), grey = vec3(dot(once, vec3(.34)));
  float low = smoothstep(.5, 0., ray.y);
  return mix(once, grey * 1.35 * mix(vec3(.66, 1.12, 1.95) * (1. - .45 * night), mix(vec3(.72, .9, 1.5), vec3(1.5, .84, .56), low), rosy), mix(.35 + .45 * low, .5, rosy));
}

vec3 heaven(vec3 ray, vec3 sun, vec3 bright) {
  vec3 seen = air(ray, sun);
  vec2 at = ray.xz / (ray.y + .1);
  float veil = clouds(vec2(at.x * .5, at.y * 1.6) + seed * 3., 7) * (.5 + clouds(at * .7 - seed, 4));
  seen += (seen * .5 + bright * .035) * smoothstep(.42, .95, veil) * smoothstep(.01, .2, ray.y);
  if (night > 0.) seen += (stars(ray, .05) + .4 * stars(ray.zxy * 1.9, .2)) * smoothstep(0., .25, ray.y) * 3. + 90. * moonAt(ray, sun, .013);
  return seen;
}

vec3 shone(vec3 colour, vec3 facing, vec3 sun, vec3 bright, vec3 above, float open) {
  return colour * (bright * max(0., dot(facing, sun)) * open * .32 + above * (1.9 + 1.4 * rosy) * (.5 + .5 * facing.y));
}

// Broken slabs, each with its own size and tilt.
float stones(vec2 at) {
  float high = -9.; vec2 cell = floor(at);
  for (int y = -1; y < 2; y++) for (int x = -1; x < 2; x++) {
    vec2 c = cell + vec2(x, y), own = c + 400. + 31. * seed;
    vec2 off = at - c - .15 - .7 * vec2(chance(own), chance(own + 41.)), tilt = vec2(chance(own + 13.), chance(own + 19.)) - .5;
    float size = chance(own + 7.), turn = 6.3 * chance(own + 11.); off = mat2(cos(turn), sin(turn), -sin(turn), cos(turn)) * off;
    float side = max(0., max(abs(off.x) * .9 + abs(off.y) * .35, abs(off.y) * 1.1) - .12 - .4 * size);
    high = max(high, .34 * size * size - .06 + .5 * dot(off, tilt) - side * side * 7.);
  }
  return high;
}

// The summit: boulders with snow between them, as far as the edge.
float summit(vec2 at, int depth) {
  float edge = 8.5 + 2.5 * (hills(vec2(at.x * .22 + seed * 5., 3.)).x - .5);
  float up = .35 * (clouds(at * .35 + seed, 3) - .45) - .25 * pow(max(0., -at.y - edge), 1.7);
  float soft = up + .1 * snow + .09 * clouds(at * vec2(.5, .8) + 7., 3);
  vec2 worn = at + .3 * (vec2(hills(at * 1.9).x, hills(at * 1.9 + 9.).x) - .5) + .09 * (vec2(hills(at * 7.).x, hills(at * 7. + 9.).x) - .5);
  float rocks = max(stones(worn * .8), stones(worn * 1.9 + 9.) * .5 - .03) + up + .05 * (clouds(at * 3.1, depth) - .5) + .012 * (clouds(at * 17., depth) - .5);
  if (depth > 2) rocks = max(rocks, up - .03 + .13 * stones(worn * 7.));
  return max(soft, rocks) - eyes;
}

// The ground to stand on.
vec4 stand(vec3 ray, vec3 sun, vec3 bright, vec3 above) {
  float far = .9 / max(.02, -ray.y); bool isHit = false;
  for (int i = 0; i < 70 && far < 26.; i++) {
    vec3 at = ray * far; float up = at.y - summit(at.xz, 2);
    if (up < .002 * far) { isHit = true; break; }
    far += max(up * .55, .008);
  }
  if (!isHit) return vec4(0, 0, 0, -1);
  vec3 at = ray * far; float e = .004 * far, here = summit(at.xz, 5);
  vec3 facing = normalize(vec3(here - summit(at.xz + vec2(e, 0), 5), e, here - summit(at.xz + vec2(0, e), 5)));
  float open = 1.;
  for (float along = .06; along < 2.5; along *= 1.5) { vec3 w = at + sun * along; open = min(open, .5 + 7. * (w.y - summit(w.xz, 2)) / along); }
  float grain = clouds(at.xz * 9., 5), spots = clouds(at.xz * 31., 3);
  vec3 colour = mix(vec3(.11, .104, .1), vec3(.34, .32, .3), grain) * (.7 + .6 * spots);
  colour = mix(colour, vec3(.2, .19, .09), .5 * smoothstep(.58, .7, clouds(at.xz * 5. + 31., 4)));
  float soft = .35 * (clouds(at.xz * .35 + seed, 3) - .45) + .1 * snow - eyes;
  float white = smoothstep(.09, .03, here - soft) * smoothstep(.55, .8, facing.y + .2 * (grain - .5));
  colour = mix(colour, vec3(.84, .87, .9) * (.95 + .08 * spots), white);
  return vec4(shone(colour, facing, sun, bright, above, clamp(open, 0., 1.)), far);
}

// Peaks that stick out of the clouds. Nothing where there are none.
vec4 range(vec3 ray, vec3 sun, vec3 bright, vec3 above) {
  float far = 3500.; bool isHit = false;
  for (int i = 0; i < 200 && far < 30000.; i++) {
    vec3 at = ray * far; float up = at.y - land(at.xz, 8);
    if (at.y > 2200. || at.y < level - 500.) break;
    if (up < .0008 * far) { isHit = true; break; }
    far += max(up * .4, 3. + far * .0012);
  }
  if (!isHit) return vec4(0, 0, 0, -1);
  vec3 at = ray * far; float e = far * .0012, here = land(at.xz, 12);
  vec3 facing = normalize(vec3(here - land(at.xz + vec2(e, 0), 12), e, here - land(at.xz + vec2(0, e), 12)));
  float open = 1.;
  for (float along = 60.; along < 4000.; along *= 1.35) { vec3 w = at + sun * along; open = min(open, 9. * (w.y - land(w.xz, 8)) / along); }
  float grain = clouds(at.xz * .015, 5);
  vec3 colour = mix(mix(vec3(.06, .056, .055), vec3(.17, .155, .14), grain), vec3(.85), smoothstep(.42, .62, facing.y + .25 * (grain - .5)));
  return vec4(shone(colour, facing, sun, bright, above, clamp(open, 0., 1.)), far);
}

// What the clouds before `end` add to the light of a ray, and how much of what is behind them they let through.
vec4 sea(vec3 ray, float end, vec3 sun, vec3 bright, vec3 above, vec3 veil) {
  vec3 sum = vec3(0), low = air(normalize(vec3(sun.x, .06, sun.z)), sun);
  float mu = dot(ray, sun), left = 1., far = ray.y < 0. && towers == 0. ? max(250., (level + 430. * rough) / ray.y) : 250.;
  far *= 1. + .05 * chance(vec3(ray.xy * 5e4, turn));
  for (int i = 0; i < 190 && far < end && left > .015; i++) {
    vec3 at = ray * far; float deep = within(at, 5);
    float step = max(-deep * .45, 5. + far * .006);
    if (deep > -8.) {
      float passed = 0., last = 0., kept = exp(-dense(deep) * step);
      for (float along = 14.; along < 1300.; along *= 2.4) { passed += dense(within(at + sun * along, 3)) * (along - last); last = along; }
      // Light that was scattered often reaches deeper, and forgets where it came from.
      float light = scattered(mu, .8) * exp(-passed) + .75 * scattered(mu, .35) * exp(-passed * .25) + 1.1 * scattered(mu, 0.) * exp(-passed * .05);
      vec3 glow = bright * light * .8 + above * (.1 + .6 * exp(-max(deep, 0.) / 50.)) + low * .12 * exp(-passed * .1);
      sum += left * (1. - kept) * mix(glow, veil, 1. - exp(-far * vec3(.000016, .000022, .00003)));
      left *= kept;
    }
    far += step;
  }
  return vec4(sum, left);
}

vec4 view(vec3 ray) {
  vec3 sun = normalize(vec3(sunX, sunY, -1)), bright = night > 0. ? vec3(13) : sunlight(sun);
  bright = mix(bright, dot(bright, vec3(.36)) * mix(vec3(1), vec3(1.4, .88, .55), rosy), .8);
  vec3 above = air(vec3(0, 1, 0), sun) * 1.6 + bright * .008;
  if (ray.y < -.03) { vec4 near = stand(ray, sun, bright, above); if (near.w > 0.) return near; }
  vec3 seen = heaven(ray, sun, bright), veil = air(normalize(vec3(ray.x, .03, ray.z)), sun);
  float end = 90000.;
  if (peaks > 0.) {
    vec4 peak = range(ray, sun, bright, above);
    if (peak.w > 0.) { end = peak.w; seen = mix(peak.rgb, veil, 1. - exp(-end * vec3(.000022, .00003, .00004))); }
  }
  if (ray.y < .12) { vec4 before = sea(ray, end, sun, bright, above, veil); seen = before.rgb + seen * before.a; }
  return vec4(seen, 9000.);
}

// Dust at dawn lets through more red and blue than green, and the moon's light seems blue.
vec4 shade(vec3 ray) {
  vec4 seen = view(ray);
  seen.rgb = max(vec3(0), mix(vec3(dot(seen.rgb, vec3(.3, .6, .1))), seen.rgb, 1.22));
  seen.rgb *= mix(vec3(1), vec3(1.02, .9, 1.04), rosy) * mix(vec3(1), vec3(.58, .76, 1.), night);
  return seen;
}
