// A beach and its surf. Lengths across the shore count from where the last wave ends, out to sea.
uniform float seed, sunX, sunY, slant, surf, tide, cover, veil, coast, palms, warm, rose, behind, night;

const vec3 moonlight = vec3(.42, .67, 1.2);

float grey(vec3 seen) { return dot(seen, vec3(.25, .6, .15)); }

// Right above the horizon a camera sees no more than haze.
vec3 air(vec3 ray, vec3 sun) {
  vec3 seen = sky(normalize(vec3(ray.x, max(ray.y, .03 + .07 * sun.y), ray.z)), sun, .65);
  return seen * mix(vec3(1), vec3(1.3, 1.28, 1.45), smoothstep(.1, .5, sun.y) * (1. - night));
}

// Light on a surface: `open` is how much of the sun reaches it.
vec3 lit(vec3 colour, vec3 facing, vec3 sun, float open, vec3 above) {
  return colour * (sunlight(sun) * max(0., dot(facing, sun)) * open * .32 + above * (.55 + .45 * facing.y));
}

// How thick a heap of cloud is at a place.
float heap(vec3 at) {
  float up = (at.y - 1100.) / 1500.;
  float least = .66 - cover * .2 + .3 * up * up + .12 * smoothstep(7000., 3500., length(at.xz));
  vec3 own = at * vec3(1, 1.5, 1) / 1700. + seed * 7.3;
  // Most of the sky is empty, which its large forms tell already.
  if (clouds(own, 2) + .2 < least) return 0.;
  return clamp((clouds(own, 6) - least) * 14., 0., 1.) * smoothstep(0., .07, up);
}

// Heaps of cloud low over the sea, and a thin veil high above.
vec3 heaven(vec3 ray, vec3 sun, vec3 above) {
  vec3 seen = air(ray, sun), direct = sunlight(normalize(sun + vec3(0, .03, 0)));
  float up = max(ray.y, .004);
  vec2 high = ray.xz / (up + .09);
  float thin = clouds(vec2(high.x * .55 + high.y * .2, high.y * 1.5) + seed * 3.1 + .5 * clouds(high * 1.3, 3), 6);
  float mu = dot(ray, sun);
  vec3 glow = direct * (.035 + .09 * pow(max(mu, 0.), 8.)) + seen * .8;
  seen = mix(seen, glow, veil * smoothstep(.42, .74, thin) * smoothstep(.0, .1, up));
  seen += sunlight(sun) * 9. * smoothstep(.99990, .99995, mu) * (1. - night);
  if (cover <= 0. || ray.y < .012) return seen;
  float from = 1100. / up, way = min(1500. / up, 16000.) / 26., left = 1.;
  from += way * chance(gl_FragCoord.xy + turn * 31.);
  vec3 sum = vec3(0), shade = above * mix(.35, .72, smoothstep(.1, .5, sun.y));
  for (int i = 0; i < 26 && left > .03; i++) {
    vec3 at = ray * (from + float(i) * way);
    float here = heap(at);
    if (here <= 0.) continue;
    float towards = heap(at + sun * 130.) + heap(at + sun * 320.) * 1.6;
    float part = 1. - exp(-here * way * .006);
    float forward = .55 + 1.6 * pow(max(mu, 0.), 12.);
    vec3 sunny = direct * (.13 + .12 * sun.y) * forward * (exp(-towards * 2.2) + .12);
    sum += left * part * (sunny + shade * (.5 + .4 * (at.y - 1100.) / 1500.));
    left *= 1. - part;
  }
  float gone = exp(-from * .00005);
  return mix(seen, sum + seen * left, gone);
}

// Along the shore and across it.
vec2 ashore(vec2 at) {
  float c = cos(slant), s = sin(slant);
  vec2 own = vec2(at.x * c + at.y * s, -at.y * c + at.x * s);
  return vec2(own.x, own.y - 8.2 - .9 * sin(own.x * .21 + seed * 2.) - 1.6 * (clouds(vec2(own.x * .3, seed), 3) - .45));
}

// Breakers roll in in rows. Gives how high the water stands, and how white it is.
vec2 breakers(vec2 own) {
  float high = 0., white = 0.;
  for (int i = 0; i < 5; i++) {
    float row = float(i);
    float crest = 6. + row * 9.5 + row * row * 2.2 + 3.5 * (clouds(vec2(own.x * .06 + row * 9., seed * 5.), 3) - .5) * (1. + row * .5);
    float along = clouds(vec2(own.x * .055 + row * 31., seed * 3. + 7.), 3);
    float tall = surf * (.16 + .17 * row) * smoothstep(.25, .62, along);
    float off = (own.y - crest) / (.9 + .35 * row);
    high += tall * (off < 0. ? exp(-off * off * 3.2) : exp(-off * off * .35));
    float broken = smoothstep(.4, .55, along + .06 * (2. - row));
    white = max(white, broken * (off < 0. ? smoothstep(-1.1, -.35, off) : exp(-off * (.5 + .35 * row))));
  }
  return vec2(high * smoothstep(0., 3., own.y), white);
}

// Froth: a net with holes that widen until it is gone.
float froth(vec2 own, float much) {
  vec2 at = own * vec2(.9, 1.5) + .8 * vec2(clouds(own * .7, 3), clouds(own * .7 + 40., 3));
  float net = abs(clouds(at * 1.1 + seed, 5) - .47) * 4. + abs(clouds(at * 2.7 + 9., 4) - .47) * 2.2;
  return smoothstep(much * 1.7 + .02, much * 1.1 - .25, net);
}

// `tide` is how much farther up the sand is wet.
vec3 sand(vec2 at, vec2 own, vec3 ray, vec3 sun, vec3 above) {
  own.y += tide;
  float wet = smoothstep(-4.2 - 1.5 * clouds(own * .4, 3), -1.7, own.y), far = length(at);
  float e = .02 + far * .004;
  float here = clouds(at * 2.4, 6);
  vec2 bumps = vec2(clouds((at + vec2(e, 0)) * 2.4, 6) - here, clouds((at + vec2(0, e)) * 2.4, 6) - here) * 2. / e;
  vec3 facing = normalize(vec3(-bumps.x, mix(45., 14., smoothstep(0., .5, sun.y)) + 60. * wet, -bumps.y));
  vec3 colour = mix(vec3(.33, .25, .17), vec3(.42, .33, .235), clouds(at * 1.1, 5)) * (.86 + .28 * clouds(at * 60., 2));
  // Sticks and weed that high water has left.
  float left = smoothstep(-3.6, -4.6, own.y) * smoothstep(-6.5, -5., own.y);
  colour *= 1. - .5 * left * smoothstep(.7, .78, clouds(own * vec2(3., 7.) + 70., 4));
  vec3 seen = lit(colour * mix(vec3(1), vec3(.5, .44, .38), wet), facing, sun, .9, above);
  if (wet < .02) return seen;
  vec3 to = reflect(ray, facing); to.y = abs(to.y);
  float film = smoothstep(-2.6, -.6, own.y + 1.2 * (clouds(own * vec2(.35, 1.1) + 3., 4) - .5));
  float shine = mirrored(ray, facing) * wet * (.35 + .6 * film);
  return mix(seen, heaven(to, sun, above) + (1. - night) * sunlight(sun) * .9 * pow(max(dot(to, sun), 0.), 350.), shine);
}

// The sun in thousands of small waves.
vec3 glitter(vec3 ray, vec3 facing, vec3 sun, float far) {
  vec3 middle = normalize(sun - ray);
  float c = max(dot(middle, facing), .05), wide = .012 + .02 * smoothstep(5., 150., far);
  float many = exp(-(1. - c * c) / (c * c) / wide) / (pi * wide * c * c * c * c);
  float mirror = .02 + .98 * pow(1. - max(dot(middle, sun), 0.), 5.);
  vec3 colour = sunlight(sun) * mix(vec3(1), vec3(1., .72, .6), warm) * (1. - .93 * night);
  return colour * min(many * mirror / (4. * max(-ray.y, .03) + .2), 2.4);
}

// `roll` is what `breakers` gives here.
vec3 sea(vec3 at, vec2 own, vec2 roll, vec3 ray, vec3 sun, vec3 above, float far) {
  float e = .05 + far * .003;
  vec2 slope = vec2(breakers(ashore(at.xz + vec2(e, 0))).x, breakers(ashore(at.xz + vec2(0, e))).x) - roll.x;
  slope *= smoothstep(160., 60., far) / e;
  vec2 fine = vec2(clouds(own * vec2(.55, 1.3), 6), clouds(own * vec2(.55, 1.3) + 55., 6)) - .48;
  vec3 facing = normalize(vec3(-slope.x + fine.x * .5 / (1. + far * .006), 1., -slope.y + fine.y * .6 / (1. + far * .006)));
  float deep = max(.02, own.y * .06 + own.y * own.y * .0003) + roll.x * .3;
  vec3 through = exp(-deep * 3.6 * vec3(.42, .085, .045));
  vec3 colour = vec3(.5, .42, .31) * through + vec3(.004, .045, .075) * (1. - through) + vec3(.0, .05, .045) * roll.x * surf;
  vec3 seen = lit(colour, vec3(0, 1, 0), sun, .9, above);
  float rough = .12 + .1 * smoothstep(10., 200., far);
  float glance = max(dot(-ray, facing), .02);
  float shine = .02 + .98 * pow(1. - glance, 5. * exp(-2.69 * rough)) / (1. + 22.7 * pow(rough, 1.5));
  vec3 to = reflect(ray, facing); to.y = abs(to.y) + .06; to = normalize(to);
  seen = mix(seen, air(to, sun), shine);
  seen += glitter(ray, facing, sun, far);
  float much = max(roll.y, .62 * exp(-own.y * .4));
  much = max(much, smoothstep(.35, .05, own.y + .15 * clouds(own * 3., 3)));
  float white = mix(froth(own, much), 1., smoothstep(.72, .95, much)) * smoothstep(.02, .12, much);
  float caps = smoothstep(.69, .75, clouds(own * vec2(.1, .35) + seed, 6)) * smoothstep(40., 90., own.y) * smoothstep(400., 150., own.y);
  white = max(white, .35 * caps * surf);
  float lumps = .75 + .5 * clouds(own * 3. + roll.x * 8., 4);
  vec3 foam = lit(vec3(.78) * lumps, normalize(vec3(-slope.x, 1.6, -slope.y)), sun, .85, above);
  return mix(seen, foam, white * .95);
}

// A wooded headland across the bay, at the left.
vec4 headland(vec3 ray, vec3 sun, vec3 above) {
  float x = ray.x / -ray.z, up = ray.y / -ray.z;
  for (int i = 0; i < 2; i++) {
    float row = float(i), far = 900. + 2600. * row;
    float slopes = smoothstep(-.02 + .2 * row, -.42 + .25 * row, x + .05 * clouds(vec2(x * 9., seed), 3));
    float ridge = coast * (.085 - .03 * row) * slopes * (.35 + clouds(vec2(x * 5. + row * 9., seed * 5.), 4));
    ridge += .0035 * clouds(vec2(x * 190., row), 3) * smoothstep(.0, .012, ridge) - .0015;
    if (up > ridge) continue;
    float form = clouds(vec2(x * 30., up * 70.) + row * 7., 6);
    vec3 colour = mix(vec3(.018, .032, .014), vec3(.07, .09, .035), smoothstep(.35, .65, form));
    colour = mix(colour, vec3(.24, .2, .16), smoothstep(.012, .004, up + .012 * (form - .5)));
    vec3 seen = lit(colour, normalize(vec3(form - .5, .5, .6)), sun, .4 + form, above);
    return vec4(mix(air(normalize(vec3(ray.x, .03, ray.z)), sun), seen, exp(-far * .00016)), far);
  }
  return vec4(0);
}

// One frond: leaflets hang from both sides of its rib. Gives how far out the leaflet grows, or less than nothing.
float frond(vec2 at, float way, float rise, float size) {
  const float droop = .9;
  float c = cos(way), s = sin(way), grown = -1.;
  c = abs(c) < .4 ? .4 * sign(c) : c;
  for (int side = -1; side < 2; side += 2) {
    vec2 leaf = vec2(c * .5 + float(side) * s * .55, -.75); float t = .5, u = 0.;
    for (int i = 0; i < 6; i++) {
      u = max((size * (t * rise - droop * t * t) - at.y) / -leaf.y, 0.);
      t = mix(t, clamp((at.x - u * leaf.x) / (size * .85 * c), 0., 1.2), .7);
    }
    float rib = size * (t * rise - droop * t * t), off = at.y - rib;
    bool isOn = t > .06 && t < 1. && abs(at.x - u * leaf.x - t * size * .85 * c) < .05;
    float end = size * .36 * pow(sin(pi * (.12 + .86 * t)), .7), own = end * (.8 + .35 * chance(vec2(floor(t * 64.), way * 99.)));
    bool isLeaf = off < .015 && u < own && fract(t * 64.) < .95 - .5 * u / end, isRib = abs(off) < .02 * (1.2 - t);
    if (isOn && (isLeaf || isRib)) grown = max(grown, t);
  }
  return grown;
}

// A coconut palm that leans towards the sea.
vec4 palm(vec3 ray, vec3 sun, vec3 above, float foot, float tall, float far, float own) {
  vec2 at = vec2(ray.x / -ray.z * far, ray.y / -ray.z * far + eyes);
  float share = at.y / tall, middle = foot + tall * .22 * share * share;
  vec2 crown = vec2(foot + tall * .22, tall);
  if (share > -.02 && share < 1. && abs(at.x - middle) < .1 + .09 * exp(-share * 14.) - .03 * share) {
    float aside = (at.x - middle) / .1;
    float rings = .75 + .25 * smoothstep(.1, .3, fract(at.y * 9.));
    vec3 bark = vec3(.42, .36, .3) * (.6 + .5 * clouds(vec2(at.x * 20., at.y * 26.), 3)) * rings;
    return vec4(lit(bark, normalize(vec3(aside, .1, .7)), sun, .8, above), far);
  }
  vec2 off = at - crown;
  if (dot(off, off) > 9.) return vec4(0);
  for (int i = 0; i < 19; i++) {
    float row = float(i), way = row * 2.39996 + own, rise = mix(1.2, -.02, row / 19.) + .2 * chance(vec2(row, own * 7.));
    float grows = frond(off, way, rise, 2.3 + .4 * chance(vec2(own * 5., row)));
    if (grows < 0.) continue;
    vec3 leaf = mix(vec3(.035, .06, .015), vec3(.12, .15, .035), chance(vec2(row, own)) * .6 + .4 * clouds(off * 6., 2)) * (.45 + .65 * grows);
    // Light also shines through from behind.
    vec3 through = leaf * vec3(1.2, 1.3, .4) * sunlight(sun) * .06 * max(0., -sun.z);
    return vec4(lit(leaf, normalize(vec3(cos(way) * .4, .8, sin(way) * .6)), sun, .9, above) + through, far);
  }
  return vec4(0);
}

// What stands before sea and sky.
vec4 land(vec3 ray, vec3 sun, vec3 above) {
  vec4 seen = vec4(0);
  if (palms > 0.) seen = palm(ray, sun, above, -3.6, 4.3, 7.6, seed);
  if (palms > 1. && seen.w == 0.) seen = palm(ray, sun, above, -4.9, 5.6, 9.5, seed + 3.);
  if (seen.w == 0. && coast > 0. && ray.y > 0.) seen = headland(ray, sun, above);
  return seen;
}

vec4 shade(vec3 ray) {
  vec3 sun = normalize(vec3(sunX, sunY, behind - 1.)), seen; float far = 6000.;
  vec3 above = air(normalize(vec3(-sun.x, 1.1, -sun.z)), sun) * (2.3 + 5. * warm);
  vec4 near = land(ray, sun, above);
  if (near.w > 0.) { seen = near.rgb; far = near.w; }
  else if (ray.y >= -.0006) seen = heaven(ray, sun, above);
  else {
    far = eyes / -ray.y;
    vec2 own = ashore(ray.xz * far);
    vec3 at = ray * far; vec2 roll = vec2(0);
    if (far < 160.) {
      float t = max((eyes - 1.3 * surf) / -ray.y, 0.);
      for (int i = 0; i < 90 && t < far; i++) {
        vec2 there = ashore(ray.xz * t); float up = eyes + ray.y * t;
        if (there.y > 0.) { float h = breakers(there).x; if (up < h + .002) break; up -= h; }
        t += max(up * .6, .01 + t * .0035);
      }
      far = min(t, far); at = ray * far; own = ashore(at.xz);
    }
    if (own.y > 0.) roll = breakers(own);
    seen = own.y > 0. ? sea(at, own, roll, ray, sun, above, far) : sand(at.xz, own, ray, sun, above);
    if (far > 500.) seen = mix(air(ray, sun), seen, exp(-far * .00009));
  }
  if (night > 0.) {
    seen = mix(vec3(grey(seen)), seen, .55) * moonlight;
    if (far > 5000.) seen = seen * .55 + step(0., ray.y) * (stars(ray, .02) * .5 + moonAt(ray, sun, .013) * 9.);
  }
  // A camera makes the yellow of a low sun redder.
  seen *= mix(vec3(1), vec3(1.06, .77, .86), warm);
  seen = mix(seen, vec3(grey(seen)), .3 * rose) * mix(vec3(1), vec3(1.1, .93, 1.04), rose);
  return vec4(seen, far);
}
