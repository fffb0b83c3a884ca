// The moon as those who were there photographed it: grey dust in a hard low sun, below a black sky with the earth.
uniform float seed, sunX, sunY, sunZ, earthX, earthY, earthSize, east, lean, high, adrift;
#include earth

// One layer of craters: a bowl with a raised rim in some cells. Most are old and have lost their edges.
float craters(vec2 at, float share) {
  vec2 cell = floor(at - .5); float sum = 0.;
  for (int i = 0; i < 4; i++) {
    vec2 c = cell + vec2(i & 1, i >> 1);
    if (chance(c + 3.) > share) continue;
    float size = .08 + .3 * pow(chance(c + 11.), 2.), fresh = pow(chance(c + 23.), 1.5);
    float r = length((at - c - .5 - .4 * (vec2(chance(c + 5.), chance(c + 7.)) - .5)) * vec2(1., .85 + .3 * chance(c + 29.))) / size;
    if (r > 2.) continue;
    float bowl = r < 1. ? (r * r - 1.) * .3 + .07 : .07 * exp(-(r - 1.) * 3.) * smoothstep(2., 1.5, r);
    sum += size * mix(-.2 * exp(-r * r * 1.8) * smoothstep(2., 1.4, r), bowl, fresh);
  }
  return sum;
}

// Nothing that is finer than a pixel is worked out.
float land(vec2 at, int depth) {
  vec2 p = at + vec2(seed * 531., seed * 197.); float far = length(at), tall = 0.;
  if (far < 500.) {
    vec2 bent = p + .8 * (vec2(hills(p * .6).x, hills(p * .6 + 9.).x) - .5);
    float fade = smoothstep(500., 250., far);
    tall = fade * (1.6 * (clouds(p / 30., 3) - .45) * smoothstep(4., 30., far) + 21. * craters(bent / 21., .5) * smoothstep(7., 24., far));
    if (far < 90.) tall += 4. * craters(turned * bent / 4., .5) * smoothstep(3., 7., far) * smoothstep(90., 50., far);
    if (depth > 1 && far < 40.) {
      vec2 fine = p + .12 * (vec2(hills(p * 4.).x, hills(p * 4. + 9.).x) - .5);
      tall += (1.1 * craters(fine / 1.1, .6) + .3 * craters(turned * fine / .3, .6) + .05 * (clouds(p * 4., 5) - .5)) * smoothstep(40., 15., far);
    }
  }
  // Mountains far away are round: nothing but dust has ever worn them.
  if (far > 600.) {
    vec2 m = p / 1900.; float form = hills(m).x * .8 + .16 * hills(m * 2.7 + 5.).x + .05 * hills(m * 7.).x;
    tall += 620. * high * smoothstep(600., 3500., far) * smoothstep(.3, .9, form);
  }
  return tall;
}

struct Stone { float far; vec3 facing; float tint; };

// Stones that lie about, each a bent ball with flat sides: where the ray meets the nearest.
Stone stones(vec3 from, vec3 ray, float until, float wide, float share) {
  Stone seen = Stone(-1., vec3(0), 0.);
  // Along the ray's way over the ground, cell by cell.
  vec2 at = from.xz / wide, way = ray.xz, cell = floor(at), side = sign(way), along = abs(1. / way);
  vec2 next = (side * (cell - at) + side * .5 + .5) * along;
  for (int i = 0; i < 34; i++) {
    vec2 own = cell + floor(seed) * 61.;
    if (chance(own + 2.) < share) {
      float size = wide * (.06 + .3 * pow(chance(own + 19.), 5.));
      vec2 middle = (cell + .5 + .35 * (vec2(chance(own + 31.), chance(own + 37.)) - .5)) * wide;
      vec2 away = middle - from.xz;
      if (abs(away.x * way.y - away.y * way.x) < size * 1.3 * length(way)) {
        vec3 shape = vec3(1., .55 + .3 * chance(own + 41.), .8 + .4 * chance(own + 43.));
        vec3 o = (from - vec3(middle.x, land(middle, 1) + size * .2, middle.y)) / (size * shape), d = ray / (size * shape);
        float a = dot(d, d), b = dot(o, d), root = b * b - a * (dot(o, o) - 1.), far = (-b - sqrt(max(0., root))) / a;
        if (root > 0. && far > .01 && far < until) {
          vec3 on = o + d * far, sides = vec3(noise(on * 1.7 + cell.x), noise(on * 1.7 + cell.y + 9.), noise(on * 1.7 + 31. + cell.x)) - .5;
          vec3 rough = vec3(noise(on * 7.), noise(on * 7. + 9.), noise(on * 7. + 31.)) - .5;
          return Stone(far, normalize(on / shape + sides * 1.5 + rough * .5), .7 + .6 * chance(own + 53.));
        }
      }
    }
    if (next.x < next.y) { next.x += along.x; cell.x += side.x; } else { next.y += along.y; cell.y += side.y; }
    if (min(next.x, next.y) * wide > min(until, 60.)) break;
  }
  return seen;
}

// Dust throws light back to where it comes from, and is as bright at the edge of a ball as in its middle.
float dusty(vec3 facing, vec3 ray, vec3 sun) {
  float inward = max(0., dot(facing, sun)), outward = max(.02, -dot(facing, ray));
  return inward / (inward + outward) * (1. + .9 * exp(-3. * acos(clamp(-dot(ray, sun), -1., 1.))));
}

// Far from all ground: stars, glowing gas, and the earth's curve.
vec3 depths(vec3 ray, vec3 sun) {
  vec4 earth = earthAt(ray, sun, normalize(vec3(earthX, earthY, -1)), earthSize, east, lean, 11);
  if (earth.a > 0.) return earth.rgb;
  float band = seed * 1.9;
  vec3 bent = ray * 2.4 + seed * 7. + .9 * (vec3(clouds(ray * 3. + seed, 5), clouds(ray * 3. + 5., 5), clouds(ray * 3. + 9., 5)) - .5);
  float gas = smoothstep(.48, .8, clouds(bent, 8)), other = smoothstep(.45, .75, clouds(bent * 1.3 + 21., 7));
  float dark = smoothstep(.45, .7, clouds(bent * 2.2 + 33., 8));
  vec3 seen = (gas * mix(vec3(.42, .13, .19), vec3(.7, .38, .27), other) * .24 + other * vec3(.05, .12, .2) * .4) * (1. - .8 * dark);
  seen += milkyWay(ray, vec3(cos(band), sin(band), .15), vec3(.2, .3, -1)) * .35 + stars(ray, .2) * 1.2;
  return seen + earth.rgb;
}

vec4 shade(vec3 ray) {
  vec3 sun = normalize(vec3(sunX, sunY, sunZ)), from = vec3(0, eyes, 0);
  if (adrift > 0.) return vec4(depths(ray, sun), 4.);
  float far = max(1., .4 * eyes / max(.001, -ray.y)), before = far; bool isLand = false;
  for (int i = 0; i < 150 && far < 9000. && ray.y < .35; i++) {
    vec3 at = from + ray * far; float up = at.y - land(at.xz, 1);
    if (up < 0.) { isLand = true; break; }
    if (at.y > 560. * high + 6.) break;
    before = far; far += max(up * .6, .05 + far * (far < 600. ? .05 : .025));
    // Between the hills here and the mountains there is nothing so high.
    if (far < 600. && at.y > 9.) far = 600.;
  }
  if (isLand) for (int i = 0; i < 7; i++) {
    float middle = (before + far) / 2.; vec3 at = from + ray * middle;
    if (at.y < land(at.xz, 1)) far = middle; else before = middle;
  }
  Stone stone = stones(from, ray, isLand ? far : 60., 1.3, .32), pebble = stones(from, ray, stone.far > 0. ? stone.far : min(far, 14.), .3, .4);
  if (pebble.far > 0.) stone = pebble;
  if (!isLand && stone.far < 0.) return vec4(earthAt(ray, sun, normalize(vec3(earthX, earthY, -1)), earthSize, east, lean, 8).rgb, 5000.);
  vec3 facing; float tint = .8 + .4 * clouds((from + ray * far).xz * .4 + seed, 5) * smoothstep(200., 20., far);
  if (stone.far > 0.) { far = stone.far; facing = stone.facing; tint = stone.tint * 1.1; }
  vec3 at = from + ray * far;
  if (stone.far < 0.) {
    float e = max(.012, far * .0016), here = land(at.xz, 2);
    facing = normalize(vec3(here - land(at.xz + vec2(e, 0), 2), e, here - land(at.xz + vec2(0, e), 2)));
  }
  float open = 1., along = .1 + far * .01, top = far < 500. ? 9. : 560. * high;
  for (int i = 0; i < 24; i++) {
    vec3 w = at + sun * along; float up = w.y - land(w.xz, 1);
    open = min(open, .8 + 60. * up / along);
    if (open < 0. || w.y > top) break;
    along += max(.1 + along * .16, up * .7);
  }
  vec3 above = at + facing * .004;
  if (open > 0. && far < 40. && stones(above, sun, 9., 1.3, .32).far > 0.) open = 0.;
  if (open > 0. && far < 14. && stones(above, sun, 2., .3, .4).far > 0.) open = 0.;
  vec3 dust = vec3(.125, .12, .112) * tint;
  // Only the ground around lights the shade, and very little the earth.
  return vec4(dust * (dusty(facing, ray, sun) * clamp(open, 0., 1.) * vec3(1, .98, .95) * 9. + vec3(.3, .3, .32)), far);
}
