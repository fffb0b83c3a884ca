// An open road through wide dry land, with mountains where it ends.
uniform float seed, sunX, sunY, sunZ, high, green, bend;

// From its middle to its edge.
const float wide = 3.6;

float middle(float z) { float far = max(0., -z - 25.); return bend * far * far / (900. + far); }
// The road follows long waves of the land.
float plain(vec2 at) {
  float far = length(at);
  return (5. * (hills(vec2(at.y / 260. + seed, seed)).x - hills(vec2(seed, seed)).x)) * smoothstep(10., 120., far) - 3. * smoothstep(100., 700., far);
}
float beside(vec2 at) { return abs(at.x - middle(at.y)) - wide; }

float land(vec2 at, int depth) {
  float far = length(at), off = beside(at), tall = plain(at);
  tall += smoothstep(.9, 9., off) * (.5 * (clouds(at * .22 + seed, 4) - .5) - .35 * smoothstep(1., 3., off) * smoothstep(9., 3., off));
  if (far > 900.) tall += 900. * high * smoothstep(1500., 7000., far) * max(0., mountains(at / 1500. + seed * 17., depth) - .38);
  return tall;
}

vec3 lit(vec3 colour, vec3 facing, vec3 sun, float open) {
  vec3 above = sky(vec3(0, 1, 0), sun, 1.) * 1.9, around = sky(normalize(vec3(-sun.x, .2, -sun.z)), sun, 1.);
  return colour * (sunlight(sun) * .32 * max(0., dot(facing, sun)) * open + above * (.5 + .5 * facing.y) + around * .4);
}

vec3 heaven(vec3 ray, vec3 sun) {
  // Dust in the air takes the green out of a low sun's light.
  vec3 seen = sky(ray, sun, 1.2) * mix(vec3(1), vec3(1.12, .93, 1.08), smoothstep(.35, .05, sun.y))
    * mix(vec3(1), vec3(1.25, .8, .62), smoothstep(.2, .08, sun.y) * exp(-max(ray.y, 0.) * 5.));
  vec2 at = ray.xz / (ray.y + .09);
  float heap = clouds(at * 1.1 + seed * 3., 8), deep = clouds(at * 1.1 + seed * 3. - .12 * sun.xz, 6);
  vec3 bright = sunlight(sun) * mix(vec3(.08, .06, .062), vec3(.075), smoothstep(.1, .4, sun.y)) + sky(vec3(0, 1, 0), sun, 1.) * .7;
  vec3 below = sky(normalize(vec3(ray.x, .25, ray.z)), sun, 1.) * .75 + sunlight(sun) * .012;
  float cover = smoothstep(.5, .66, heap) * smoothstep(.01, .14, ray.y);
  return mix(seen, mix(below, bright, clamp(.55 + (heap - deep) * 4. - (heap - .6) * 1.8, 0., 1.)), cover * .9);
}

// Asphalt that has been driven on for years: patched cracks, worn paint, a dusty edge.
vec3 asphalt(vec2 at, float off, float far) {
  float x = at.x - middle(at.y), grain = clouds(at * 70., 2) * smoothstep(14., 3., far) + .5 * smoothstep(3., 14., far);
  vec3 seen = vec3(.075, .073, .072) * (.7 + .6 * grain) * (.85 + .3 * clouds(at * vec2(.9, .12) + seed, 4));
  // Wheels polish their tracks.
  float track = exp(-pow((abs(abs(x) - 1.75) - .78) / .28, 2.));
  seen *= 1. + .22 * track;
  vec2 bent = at + .5 * vec2(clouds(at * 1.3, 4), clouds(at * 1.3 + 9., 4));
  float crack = abs(clouds(bent * vec2(.45, .3) + seed, 4) - .47);
  seen *= 1. - .75 * smoothstep(.0035 + far * .0002, .001, crack) * smoothstep(.45, .55, clouds(at * .25 + 40., 3)) * smoothstep(60., 15., far);
  float worn = smoothstep(.2, .62, clouds(at * 12., 4) + .2 * clouds(at * .6, 3));
  float line = smoothstep(.07, .05, abs(abs(x) - .14)), edge = smoothstep(.07, .05, abs(abs(x) - wide + .35));
  seen = mix(seen, vec3(.4, .25, .05), line * worn * .8);
  return mix(mix(seen, vec3(.4), edge * worn * .8), vec3(.25, .19, .13), smoothstep(-.35, .1, off + .5 * (clouds(at * 1.6, 4) - .5)));
}

struct Tuft { float far; vec3 colour; };
// Dry grass and low bushes stand in cells, as many thin blades that hide what is behind them.
Tuft tufts(vec3 ray, float until, vec3 sun, float apart, float share) {
  vec3 from = vec3(0, eyes, 0);
  float start = max(1.5, (eyes - 1.3) / max(.02, -ray.y));
  vec2 at = (from + ray * start).xz / apart, way = ray.xz, cell = floor(at), side = sign(way), one = abs(1. / way);
  vec2 next = (side * (cell - at) + side * .5 + .5) * one;
  for (int i = 0; i < 90; i++) {
    vec2 own = cell + floor(seed) * 61., spot = (cell + .5 + .5 * (vec2(chance(own + 3.), chance(own + 5.)) - .5)) * apart;
    float off = beside(spot), size = apart * (.22 + .3 * chance(own + 7.));
    if (off > 1.2 + 2. * chance(own + 11.) && chance(own) < share * smoothstep(.2, .5, clouds(spot * .07 + seed, 3))) {
      vec3 centre = vec3(spot.x, land(spot, 5) + size * .25, spot.y), o = from - centre; o.y *= 1.25; vec3 d = ray; d.y *= 1.25;
      float a = dot(d, d), b = dot(o, d), root = b * b - a * (dot(o, o) - size * size);
      if (root > 0.) {
        float into = (-b - sqrt(root)) / a; vec3 on = o + d * into;
        // Blades spread from the root.
        float up = on.y / size, blade = noise(vec3(atan(on.x, on.z) * 9. + up * 1.5, up * 2.2, chance(own) * 50.)), fine = noise(on / size * 11. + cell.x);
        float reach = .25 + .75 * blade;
        if (into > 0. && into < until && up < reach && fine + (1. - up) * .5 > .35) {
          float isBush = step(.62, chance(own + 17.));
          vec3 dry = mix(vec3(.26, .19, .085), vec3(.4, .31, .16), blade), leafy = mix(vec3(.05, .062, .03), vec3(.13, .14, .075), blade);
          vec3 facing = normalize(mix(on / size, vec3(0, 1, 0), .35) + .5 * (vec3(fine, blade, fine) - .5));
          float inside = clamp(.35 + .75 * (up + .25), .15, 1.);
          vec3 through = sunlight(sun) * .08 * dry * max(0., dot(ray, sun)) * inside;
          return Tuft(into, lit(mix(dry, leafy, clamp(isBush + green, 0., 1.)) * inside, facing, sun, .85) + through);
        }
      }
    }
    if (next.x < next.y) { next.x += one.x; cell.x += side.x; } else { next.y += one.y; cell.y += side.y; }
    if (start + min(next.x, next.y) * apart > min(until, 160.)) break;
  }
  return Tuft(-1., vec3(0));
}

vec4 shade(vec3 ray) {
  vec3 sun = normalize(vec3(sunX, sunY, sunZ)), from = vec3(0, eyes, 0);
  float far = max(1., .4 * eyes / max(.001, -ray.y)), before = far; bool isLand = false;
  for (int i = 0; i < 330 && far < 14000. && ray.y < .25; i++) {
    vec3 at = from + ray * far; float up = at.y - land(at.xz, 7);
    if (up < 0.) { isLand = true; break; }
    before = far; far += max(up * .5, .03 + far * (far < 80. ? .02 : far < 900. ? .04 : .012));
    if (far < 900. && at.y > 9.) far = 900.;
  }
  Tuft tuft = tufts(ray, isLand ? far : ray.y < .12 ? 160. : 0., sun, 1.1, .75);
  vec3 haze = 1. - exp(-far * vec3(.00005, .000062, .00008)), air = heaven(normalize(vec3(ray.x, .015, ray.z)), sun);
  if (tuft.far > 0.) return vec4(tuft.colour, tuft.far);
  if (!isLand) return vec4(heaven(ray, sun), 5000.);
  for (int i = 0; i < 7; i++) {
    float between = (before + far) / 2.; vec3 at = from + ray * between;
    if (at.y < land(at.xz, 7)) far = between; else before = between;
  }
  vec3 at = from + ray * far; float e = max(.03, far * .0016); int depth = far > 900. ? 11 : 7;
  float here = land(at.xz, depth), off = beside(at.xz);
  vec3 facing = normalize(vec3(here - land(at.xz + vec2(e, 0), depth), e, here - land(at.xz + vec2(0, e), depth)));
  float open = 1., along = 30.;
  if (far > 900.) for (int i = 0; i < 30; i++) {
    vec3 w = at + sun * along; float up = w.y - land(w.xz, 6);
    open = min(open, 14. * up / along);
    if (open < 0. || w.y > 900. * high) break;
    along += max(20. + along * .05, up * .6);
  }
  vec3 colour;
  if (off < .3) colour = asphalt(at.xz, off, far);
  else {
    float stones = clouds(at.xz * 14., 4) * smoothstep(40., 8., far) + .5 * smoothstep(8., 40., far), patches = clouds(at.xz * .03 + seed, 5);
    vec3 soil = mix(vec3(.15, .095, .055), vec3(.25, .175, .11), patches) * (.6 + .8 * stones);
    vec3 scrub = mix(mix(vec3(.2, .16, .08), vec3(.1, .1, .055), patches), vec3(.06, .085, .03), green);
    colour = mix(soil, scrub, smoothstep(20., 120., far) * smoothstep(.35, .6, clouds(at.xz * .07 + seed, 3)) * .8 * smoothstep(1., 4., off));
    vec3 rock = mix(vec3(.2, .13, .095), vec3(.3, .22, .17), clouds(at.xz * .01, 5));
    if (far > 1500.) colour = mix(colour, rock, smoothstep(.97, .85, facing.y));
  }
  return vec4(mix(lit(colour, facing, sun, clamp(open, 0., 1.)), air, haze), far);
}
