// What lakes, mountains and the arctic share: land far away with firs and snow on it, water, and the light of each hour.
// A place says what the ground near by is like, how high land rises beyond it, and at which height there is `water`.
uniform float seed, hour, sunX, sunY, sunZ, high, cloudy, season, aurora, mist;

float relief(vec2 at);
vec3 cover(vec2 at, inout vec3 facing);
float land(vec2 at, int depth);
bool isWater(vec2 at);
float above(); // how high the camera stands, from where firs grow to where snow stays

struct Air { vec3 low, middle, high, glow, sun, around, bright, shade; };

// As good photos show them: a camera's own idea of an evening is pinker than what air alone would do.
const Air dawn = Air(vec3(1.5, .64, .38), vec3(.9, .52, .5), vec3(.26, .37, .74), vec3(.7, .32, .08), vec3(2., 1.2, .8), vec3(.4, .42, .54), vec3(1.9, .85, .58), vec3(.42, .36, .46));
const Air day = Air(vec3(.6, .76, .92), vec3(.3, .5, .82), vec3(.09, .23, .56), vec3(.25, .22, .16), vec3(2.1, 1.95, 1.72), vec3(.34, .44, .62), vec3(1.3, 1.28, 1.24), vec3(.6, .67, .78));
const Air dusk = Air(vec3(1.7, .42, .14), vec3(.97, .29, .22), vec3(.17, .18, .38), vec3(1.3, .48, .04), vec3(2.8, 1.25, .55), vec3(.5, .41, .52), vec3(2.3, .44, .17), vec3(.32, .15, .23));
const Air night = Air(vec3(.15, .24, .38), vec3(.075, .135, .26), vec3(.03, .06, .14), vec3(.06, .07, .08), vec3(.5, .6, .76), vec3(.1, .15, .24), vec3(.26, .33, .46), vec3(.07, .1, .18));
Air air;
vec3 sun;

vec3 openSky(vec3 ray) {
  float up = max(ray.y, 0.), aside = .5 + .5 * dot(normalize(ray.xz), normalize(sun.xz));
  vec3 seen = mix(mix(air.low, air.middle, smoothstep(0., .17, up)), air.high, smoothstep(.08, .5, up));
  return seen + air.glow * pow(aside, 9.) * exp(-up * 6.);
}

float cloudAt(vec2 at) { return clouds(at + .7 * vec2(clouds(at * .6 + 3., 3), clouds(at * .6 + 9., 3)), 7); }

vec3 clouded(vec3 seen, vec3 ray) {
  vec2 at = ray.xz / (ray.y + .09) * vec2(.5, .9) + seed * 7.3;
  float here = cloudAt(at), edge = .66 - .3 * cloudy;
  if (here < edge) return seen;
  float lit = clamp(.5 + 4.5 * (here - cloudAt(at + normalize(sun.xz) * .14)), 0., 1.) * (1. - .5 * smoothstep(edge + .1, edge + .3, here));
  float aside = .5 + .5 * dot(normalize(ray.xz), normalize(sun.xz));
  vec3 colour = mix(air.shade, air.bright * (.75 + .5 * aside * aside), lit);
  return mix(seen, mix(colour, openSky(ray), exp(-ray.y * 9.) * .7), smoothstep(edge, edge + .16, here) * smoothstep(.01, .1, ray.y) * .92);
}

// Where a curtain of northern lights hangs: far away, in folds.
float fold(float x, float own) {
  return 4.2 + own * 1.5 + x * 1.1 * sin(seed * 1.7 + own) + 1.5 * sin(x * .6 + seed * 2.3 + own * 2.1) + .6 * sin(x * 1.3 + own * 4. + seed) + .24 * sin(x * 3.3 + own + seed * 3.) + .07 * sin(x * 9. + own * 3.);
}

vec3 northernLights(vec3 ray) {
  vec3 seen = vec3(.008, .05, .022) * exp(-abs(ray.y - .16) * 5.);
  vec3 along = ray / length(ray.xz);
  const float step = .24;
  for (float own = 0.; own < 3.; own++) {
    float was = -1.;
    for (float far = 1.4; far < 11.; far += step) {
      float gap = -along.z * far - fold(along.x * far, own);
      if (gap * was < 0.) {
        float hit = far - step * gap / (gap - was), x = along.x * hit + own * 9.;
        float up = along.y * hit - .95 - .16 * hills(vec2(x * .9, seed)).x;
        // Seen along a fold, light adds up.
        float thick = min(step / abs(gap - was), 3.2);
        float threads = .35 + .3 * hills(vec2(x * 5., seed)).x + .5 * hills(vec2(x * 17., 5.)).x + .55 * hills(vec2(x * 43., 7.)).x;
        float alive = smoothstep(.2, .7, hills(vec2(x * .5 + seed * 3., 9.)).x) * smoothstep(1.4, 2.4, hit) * smoothstep(11., 7., hit);
        float tall = .4 + .4 * hills(vec2(x * 4., 3.)).x + .5 * hills(vec2(x * 15., 3.)).x;
        vec3 colour = vec3(.12, 1., .25) * exp(-up / (.5 * tall)) + vec3(.5, .06, .36) * smoothstep(.35, 1.2, up) * exp(-up / (1.1 * tall)) * .65
          + vec3(.5, .1, .55) * smoothstep(.09, .0, up) * .35;
        seen += colour * smoothstep(-.03, .07, up) * thick * threads * alive * (.56 - .12 * own);
      }
      was = gap;
    }
  }
  return seen;
}

vec3 heaven(vec3 ray) {
  vec3 seen = openSky(ray);
  float off = acos(clamp(dot(ray, sun), -1., 1.));
  if (hour > 2.5) {
    seen += stars(ray, .012) * smoothstep(.02, .2, ray.y) * (aurora > 0. ? .5 : .3);
    if (aurora > 0.) seen += northernLights(ray) * aurora;
    else seen += moonAt(ray, sun, .0125) * 2.6 + air.sun * (.5 * exp(-off * 22.) + .22 * exp(-off * 6.));
  } else seen += air.sun * (4. * smoothstep(.012, .008, off) + .35 * exp(-off * 9.));
  return clouded(seen, ray);
}

vec3 lit(vec3 colour, vec3 facing, float open) {
  float from = .5 + .5 * dot(facing, normalize(vec3(-sun.x, .3, -sun.z)));
  vec3 all = air.sun * max(0., dot(facing, sun)) * open + air.around * (.45 + .35 * facing.y + .2 * from);
  return colour * (all + aurora * vec3(.022, .085, .045) * (.5 + .5 * facing.y));
}

// How far firs rise above the ground. Fewer grow higher up.
float firs(vec2 at, float up) {
  float dense = clouds(at * .0035 + seed, 2) + .3 - (up + above()) / 1000.;
  if (dense < .4 || up + above() < 1.) return 0.;
  float most = 0.;
  for (float own = 0.; own < 2.; own++) {
    vec2 place = (own > 0. ? turned * at : at) / 7. + own * .5, cell = floor(place);
    float chosen = chance(cell); vec3 more = fract(chosen * vec3(61, 487, 3571));
    vec2 off = place - cell - .5 - .3 * (more.xy - .5);
    float tall = 9. + 15. * more.z;
    if (chosen < smoothstep(.4, .5, dense)) most = max(most, tall * (1. - length(off) / .36));
  }
  return most;
}

vec3 landColour(vec3 at, vec3 facing, float wood) {
  float up = at.y + above(), rough = clouds(at.xz * .018, 5), layers = clouds(vec2(at.y * .05 + rough * 3., at.x * .002), 3);
  vec3 colour = mix(vec3(.09, .085, .085), vec3(.25, .225, .2), .5 * rough + .5 * layers);
  vec3 grass = mix(vec3(.05, .06, .025), vec3(.13, .12, .055), rough);
  colour = mix(colour, grass, smoothstep(.6, .78, facing.y + .3 * (rough - .5)) * smoothstep(700., 380., up + 300. * (rough - .5)));
  if (wood > .4) colour = mix(vec3(.014, .022, .015), vec3(.036, .046, .024), chance(floor(at.xz / 7.))) * (.5 + wood / 16.);
  float line = mix(620., -400., season), white = smoothstep(.5, .68, facing.y + .35 * (rough - .5)) * smoothstep(line, line + 330., up + 420. * (rough - .5));
  return mix(colour, vec3(.82, .85, .9), white * (wood > .4 ? .2 + .35 * chance(floor(at.xz / 7.) + 5.) : 1.));
}

// How much of the sun or moon is seen from somewhere.
float reached(vec3 at) {
  float open = 1., along = 25.;
  for (int i = 0; i < 12 && open > 0.; i++) {
    vec3 to = at + sun * along; float up = to.y - land(to.xz, 5);
    if (to.y > 2000.) break;
    open = min(open, 14. * up / along + .1); along += max(60., up);
  }
  return clamp(open, 0., 1.);
}

float overLand(vec3 at) {
  float ground = land(at.xz, 8), up = at.y - ground;
  return up < 25. ? up - firs(at.xz, ground) : up;
}

// Land and sky, from somewhere into a direction.
vec3 beyond(vec3 from, vec3 to) {
  float far = 500., was = far; vec3 at;
  for (int i = 0; i < 120; i++) {
    at = from + to * far;
    if (far > 22000. || at.y > 2100. * high + 150.) return heaven(to);
    float up = at.y - land(at.xz, 5);
    if (up < 60.) up = overLand(at);
    if (up < .0006 * far) break;
    was = far; far += max(up * (up < 40. ? .4 : .55), .002 * far);
  }
  // The last step went too far, into a cliff.
  for (int i = 0; i < 5; i++) { float half_ = (was + far) / 2.; if (overLand(from + to * half_) < 0.) far = half_; else was = half_; }
  at = from + to * far;
  float e = max(.8, far * .0009), ground = land(at.xz, 12), wood = firs(at.xz, ground);
  vec2 slope = ground - vec2(land(at.xz + vec2(e, 0), 12), land(at.xz + vec2(0, e), 12));
  vec3 facing = normalize(vec3(slope.x, e, slope.y));
  if (wood > .4) facing = normalize(facing + vec3(0, 1.2, 0));
  vec3 seen = lit(landColour(vec3(at.x, ground, at.z), facing, wood), facing, reached(at));
  vec3 clear = exp(-far * (.000022 + .00005 * exp(-max(at.y, 0.) / 300.)) * (hour == 2. ? 1.5 : 1.) * vec3(.75, .95, 1.25));
  vec3 hazy = openSky(normalize(vec3(to.x, .13, to.z)));
  seen = mix(hour == 1. ? hazy * .95 : mix(hazy, air.shade, .7), seen, clear);
  float low = mist * exp(-max(at.y, 0.) / (25. + 50. * clouds(vec2(at.x * .003, seed), 4))) * (1. - exp(-far / 900.));
  return mix(seen, mix(air.middle, air.around, .45) * 1.05, low);
}

vec3 waterSeen(vec3 ray, float far) {
  vec2 at = ray.xz * far;
  // Wind touches a calm lake in places only. Waves too far away to be seen draw out what they mirror.
  float wind = .004 + .018 * smoothstep(.45, .65, clouds(at * vec2(.006, .03) + seed, 4));
  vec2 own = vec2(clouds(at * vec2(1.1, 2.2), 4), clouds(at * vec2(1.1, 2.2) + 31., 4)) - .47;
  vec2 random = vec2(chance(vec3(gl_FragCoord.xy, turn)), chance(vec3(gl_FragCoord.yx, turn + 9.))) - .5;
  vec2 slope = wind * mix(own * 5., random * 2., smoothstep(15., 160., far));
  vec3 facing = normalize(vec3(slope.x, 1, slope.y)), to = reflect(ray, facing);
  to.y = abs(to.y);
  float shine = mirrored(ray, facing);
  vec3 seen = mix(air.around * (hour == 1. ? vec3(.05, .19, .21) : vec3(.04, .08, .09)), beyond(ray * far, to) * .95, .15 + .85 * shine);
  // The path of light: countless small waves that face just so.
  vec3 between = sun - ray; vec2 needed = between.xz / between.y;
  float spread = .05 + .02 * hour / 3.;
  float glints = smoothstep(.42, .72, clouds(at * vec2(.5, 2.) / (1. + far * .012) + seed, 4));
  float path = exp(-dot(needed, needed) / (2. * spread * spread)) * (.25 + 1.6 * glints) * (aurora > 0. ? 0. : 1.);
  return path < .01 ? seen : seen + air.sun * path * 1.4 * reached(vec3(at.x, 0, at.y));
}

// Stones of one size: how high, and each one's own number.
vec2 stones(vec2 at, float size, float share) {
  at = turned * at / size; vec2 cell = floor(at), most = vec2(0);
  for (int y = -1; y < 2; y++) for (int x = -1; x < 2; x++) {
    vec2 c = cell + vec2(x, y); float own = chance(c);
    if (own > share) continue;
    vec4 more = fract(own * vec4(61, 487, 3571, 28657));
    float wide = .25 + .4 * more.x; vec2 way = normalize(vec2(own / share, more.y) - .5);
    vec2 d = mat2(way, -way.y, way.x) * (at - c - .1 - .8 * more.zw);
    float r = dot(d * vec2(1, 1.5), d * vec2(1, 1.5)) / (wide * wide);
    if (r < 1.) { float up = sqrt(1. - r * r) * wide * .62 * size; if (up > most.x) most = vec2(up, fract(own * 173.)); }
  }
  return most;
}

vec4 shade(vec3 ray) {
  if (hour < .5) air = dawn; else if (hour < 1.5) air = day; else if (hour < 2.5) air = dusk; else air = night;
  // Without a moon the sky is darker, and snow has the colour of the lights.
  if (aurora > 0.) { air.low *= .5; air.middle *= .42; air.high *= .45; air.sun *= .25; air.around = vec3(.06, .08, .1); air.bright *= .3; air.shade *= .5; }
  sun = normalize(vec3(sunX, sunY, sunZ - 1.));
  vec3 eye = vec3(0, eyes, 0);
  if (ray.y > -.0001) return vec4(beyond(eye, ray), 5000);
  float far = (eyes - .5) / -ray.y, sea = (eyes - water) / -ray.y;
  bool isGround = false;
  for (int i = 0; i < 64 && far < min(sea, 160.); i++) {
    vec3 at = eye + ray * far; float up = at.y - relief(at.xz);
    if (up < .0012 * far) { isGround = true; break; }
    far += max(up * .6, .0015 * far);
  }
  if (!isGround) {
    vec3 at = ray * sea;
    return isWater(at.xz) ? vec4(waterSeen(ray, sea), sea) : vec4(beyond(eye, ray), 5000);
  }
  vec3 at = eye + ray * far; float e = .003 + far * .0008, here = relief(at.xz);
  vec3 facing = normalize(vec3(here - relief(at.xz + vec2(e, 0)), e, here - relief(at.xz + vec2(0, e))));
  float open = 1.;
  for (float along = .03; along < .7; along *= 2.2) open = min(open, .5 + 9. * (here + .004 + sun.y * along - relief(at.xz + sun.xz * along)) / along);
  vec3 colour = cover(at.xz, facing);
  float wet = smoothstep(water + .07, water + .01, here);
  vec3 seen = lit(colour * mix(1., .4, wet), facing, clamp(open, 0., 1.));
  return vec4(mix(seen, openSky(reflect(ray, vec3(0, 1, 0))), wet * .1), far);
}
