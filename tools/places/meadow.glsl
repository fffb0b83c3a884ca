// A meadow before hills and trees: tall grass, snow, or fields of flowers.
uniform float seed, sunX, sunY, sunZ, high, tall, mist, cloudy, snow, autumn, warm;
// By night the moon stands where the sun would.
uniform float moon;
// Flowers: 1 poppies, 2 lavender in rows, 3 sunflowers, 4 wild ones.
uniform float kind;

// The light, the same for the whole picture: the sun's place and light, the sky's from above, and the haze towards where one looks.
vec3 sun, direct, above, air;
// How much of it comes through leaves, and back from them, where one looks.
float through, back;

const vec3 green = vec3(.07, .105, .022), straw = vec3(.3, .225, .1);

bool isKind(float other) { return abs(kind - other) < .5; }

// Thin leaves shine when the sun is behind them. `open` is how much of the sun and the sky reaches them.
vec3 lit(vec3 colour, float open) {
  return colour * (above * (.25 + .75 * open) + direct * open * (back + vec3(1.5, 1.35, .7) * through));
}

vec3 hazed(vec3 seen, vec3 ray, float far, float up) {
  float low = mist > 0. ? mist * exp(-max(0., up) / 7.) * (.5 + clouds(vec2(ray.x * 5. + seed, up * .12 + far * .004), 3)) : 0.;
  float left = exp(-far * (.00012 + .007 * low + .0002 * mist));
  return mix(air, seen, left);
}

vec3 open(vec3 ray) {
  return moon > 0. ? mix(vec3(.11, .16, .27), vec3(.02, .04, .1), smoothstep(0., .5, ray.y)) + .12 * vec3(.6, .75, 1) * pow(max(0., dot(ray, sun)), 12.) : sky(ray, sun, 1.);
}

vec3 heaven(vec3 ray) {
  vec3 seen = open(ray) + moon * .5 * stars(ray, .05);
  vec2 at = ray.xz / (ray.y + .13);
  float thin = clouds(at * vec2(.8, 2.2) + seed * 3., 7), heap = clouds(at * 1.6 + seed * 5., 8), behind = clouds((at + sun.xz * .12) * 1.6 + seed * 5., 6);
  vec3 bright = air * .55 + direct * .16 + above * .28;
  seen = mix(seen, bright, smoothstep(.46, .8, thin) * .5 * smoothstep(0., .1, ray.y));
  float cover = smoothstep(.62 - .2 * cloudy, .72 - .14 * cloudy, heap) * smoothstep(.02, .2, ray.y) * step(.01, cloudy);
  return mix(seen, bright * (1.1 - 1.1 * smoothstep(.45, .8, behind)) + above * .22, cover * .9);
}

float hill(vec2 at) {
  float far = length(at);
  return high * (smoothstep(80., 1100., far) * 190. * (clouds(at / 700. + seed * 7.3, 3) - .28) + smoothstep(1200., 4000., far) * 700. * (hills(at / 1700. + seed).x - .2));
}

// Snow, blown into soft waves with blue shade between them.
vec3 drifts(vec2 at) {
  float wave = smoothstep(.3, .62, clouds(at * vec2(.22, .5) + seed, 4)), fine = clouds(at * 2.5, 4);
  return vec3(.7, .77, .92) * (above * .62 + direct * (.12 + .5 * wave + .25 * (fine - .5)));
}

// What a field looks like when its blades are too small to tell apart.
vec3 fields(vec2 at) {
  float far = length(at), streaks = clouds(at * vec2(.5, .16) + seed, 5), wide = clouds(at * .02 + seed * 3., 3);
  vec3 colour = mix(green, straw, clamp(.22 + 1.6 * (streaks - .5) + 1.2 * (wide - .5) + .2 * warm + .5 * autumn, 0., 1.));
  float blooms = smoothstep(.32, .6, clouds(at * vec2(.22, .1) + seed * 9., 4)) * smoothstep(700., 200., far);
  if (isKind(1.)) colour = mix(colour, vec3(.33, .018, .01), .7 * blooms);
  if (isKind(2.)) colour = mix(vec3(.07, .055, .25), vec3(.05, .06, .03), smoothstep(.3, .5, abs(fract(at.x / 1.7) - .5)) * smoothstep(160., 40., far)) ;
  if (isKind(3.)) colour = mix(colour, vec3(.42, .22, .01), .3 + .4 * blooms);
  if (isKind(4.)) colour = mix(colour, mix(vec3(.4, .36, .3), vec3(.3, .12, .2), wide), .35 * blooms);
  return mix(lit(colour, .72 + .5 * (streaks - .5)), drifts(at), snow);
}

// A tree among bushes, seen from the side: `at` in metres from its foot. Its light, and how much it covers of what is behind.
vec4 tree(vec2 at, float own) {
  float tallness = 7. + 13. * own * own, wide = tallness * (.3 + .12 * fract(own * 7.)), other = fract(own * 29.) - .5;
  if (at.y > tallness * 1.25 || abs(at.x) > 11. || at.y < -1.) return vec4(0);
  vec2 lumps = at * .5 + own * 91.;
  float rough = clouds(lumps, 5), leaves = clouds(lumps * 4.3, 3);
  // Three boughs, each with leaves of its own, and what grows below them.
  vec2 c = vec2(at.x / wide, (at.y - tallness * .55) / (tallness * .42));
  vec2 left = (c - vec2(-.55, -.28 + .5 * other)) * 1.5, right = (c - vec2(.6, -.3 - .5 * other)) * 1.6;
  float off = min(dot(c, c) * 1.15, min(dot(left, left), dot(right, right)));
  float bushes = 1. - at.y / (1.2 + 3.2 * clouds(vec2(at.x * .35 + own * 57., 2), 2)) - pow(abs(at.x) / 9., 4.);
  float inside = max(1. - off, bushes) + 1.5 * (rough - .5) + .8 * (leaves - .45) - 2. * smoothstep(8.5, 11., abs(at.x));
  float cover = smoothstep(0., .25, inside) * mix(1., .6, snow);
  float trunk = smoothstep(.3, .2, abs(at.x + .2 * sin(at.y))) * step(at.y, tallness * .6) * (1. - .7 * snow);
  vec3 facing = normalize(vec3(c + 1.8 * (vec2(rough, clouds(lumps + 9., 3)) - .5), sqrt(max(.05, 1. - off))));
  vec3 fresh = mix(vec3(.035, .058, .014), vec3(.075, .095, .02), fract(own * 31.));
  vec3 fall = mix(vec3(.3, .1, .015), vec3(.42, .24, .03), fract(own * 53.));
  vec3 colour = mix(mix(fresh, fall, autumn * step(.25, fract(own * 17.))), vec3(.5, .52, .55), snow * .8) * (.5 + leaves);
  float sunny = clamp(.2 + .8 * dot(facing, sun) + .6 * smoothstep(.7, 0., inside), 0., 1.) * smoothstep(-.2, 1.2, c.y + 1.2);
  vec3 seen = lit(colour, sunny) * (.75 + .75 * smoothstep(-1., .8, c.y));
  return mix(vec4(colour * .3 * above * trunk, trunk), vec4(seen, 1), cover);
}

// Land and trees beyond the meadow, one upright sheet after the other; then the sky.
vec4 beyond(vec3 ray) {
  vec3 to = ray / -ray.z, seen = vec3(0); float left = 1., before = 1., far = 60.;
  for (int i = 0; i < 92 && left > .02; i++) {
    float last = far; far = 60. * exp(float(i) * .046);
    vec3 at = to * far; at.y += eyes;
    // No hill and no tree is so high.
    if (at.y > 28. + .2 * high * far) break;
    float ground = hill(at.xz), up = at.y - ground;
    if (up < 0.) {
      float whole = mix(last, far, before / max(.001, before - up));
      vec3 hit = to * whole;
      return vec4(seen + left * hazed(fields(hit.xz), ray, whole, 0.), whole);
    }
    before = up;
    if (up > 26. || far < 75.) continue;
    float shift = chance(vec2(i, seed + 3.)), cell = floor(at.x / 22. + shift), own = chance(vec2(cell + 500., float(i) + seed * 13.));
    float middle = (cell + .5 - shift) * 22.;
    float woods = smoothstep(.36, .44, clouds(vec2(middle, far) / 190. + seed * 3.1, 2)) + .03;
    // In the middle, single trees would grow out of heads.
    woods *= smoothstep(.1, .26, abs(middle / far) + smoothstep(160., 420., far) * .2);
    if (own > woods) continue;
    vec4 one = tree(vec2(at.x - middle - 3. * (own / woods - .5), up), own / woods);
    seen += left * one.w * hazed(one.rgb / max(.01, one.w), ray, far, up); left *= 1. - one.w;
  }
  return vec4(seen + left * hazed(heaven(ray), ray, 3000. * mist, ray.y * 600.), 3000.);
}

// How high the grass stands. Where people stand it is low.
float growth(vec2 at) {
  if (isKind(2.)) return .04 + tall * sqrt(max(0., 1. - pow((fract(at.x / 1.7) - .5) / .36, 2.)));
  float wild = smoothstep(5.2, 8.5, -at.y + 1.1 * abs(at.x) + 3.2 * (hills(at * .9 + seed).x - .5));
  return mix(.09, tall, wild);
}

// A flower's colour: `at` is the way from its middle, in its own sizes.
vec3 bloom(vec2 at, float own) {
  float off = length(at);
  if (isKind(1.)) return mix(vec3(.03), vec3(.42, .012, .01) * (.65 + .4 * at.y + .4 * own), smoothstep(.12, .3, off));
  if (isKind(3.)) return mix(vec3(.07, .032, .012), vec3(.5, .25, .008) * (.7 + .5 * own), smoothstep(.46, .54, off));
  vec3 petals = own < .3 ? vec3(.5, .49, .46) : own < .55 ? vec3(.5, .31, .012) : own < .8 ? vec3(.4, .07, .2) : vec3(.09, .1, .42);
  return mix(vec3(.6, .36, .02), petals, smoothstep(.24, .36, off));
}

// Blades, stems and blooms before what is behind them, sheet by sheet. They bend with the wind, each sheet in its own way.
vec4 meadow(vec3 ray) {
  vec3 to = ray / -ray.z;
  if (to.y > -.003) return beyond(ray);
  const float apart = .016;
  float top = max(tall * 1.3, .2), end = eyes / -to.y, begin = max(3., (eyes - top) / -to.y), count = floor(log(begin) / apart);
  vec3 seen = vec3(0); float left = 1., near = 0.;
  for (int i = 0; i < 100 && left > .03; i++) {
    float sheet = count + float(i), far = exp(sheet * apart);
    if (far > end || far > 75.) break;
    vec2 at = vec2(to.x * far, eyes + to.y * far);
    float grown = growth(vec2(at.x, -far)), pixel = far / 1500., wider = max(1., far / 7.);
    if (at.y > grown * 1.25 || at.y < 0.) continue;
    float bend = chance(vec2(sheet + 99., seed)) - .4, x = at.x - .55 * bend * at.y * at.y / max(.3, grown) + chance(vec2(sheet, 5.)) * 7.;
    float size = (isKind(3.) ? .06 : .02) * wider, cell = floor(x / size), own = chance(vec2(cell + 9000., sheet)), other = fract(own * 57.3);
    float stalk = grown * (.5 + .75 * other * other), part = at.y / stalk;
    float off = x - (cell + .5 + .5 * (own - .5)) * size;
    float open = smoothstep(-.1, 1., at.y / grown) * (1. - .25 * other);
    float isStalk = step(isKind(2.) ? .2 : isKind(3.) ? 2. : kind > 0. ? .9 : .72, own) * step(.25, grown), thick = (isKind(3.) ? 4. : 1.) * wider * mix(.0045 * (1. - part), .0011, isStalk);
    // Seed heads: loose, pale, and full of light.
    float head = isStalk * smoothstep(isKind(2.) ? .5 : .72, .82, part) * smoothstep(1., .93, part);
    thick += head * wider * .0055 * (.7 + .6 * fract(part * 31. + own * 9.));
    float cover = step(part, 1.) * clamp((thick - abs(off)) / pixel + .5, 0., 1.) * (1. - .35 * head) * smoothstep(75., 50., far);
    vec3 colour = mix(green * (isKind(3.) ? .35 + .5 * other : .7 + .9 * other), straw, isKind(3.) ? 0. : clamp(isStalk * .75 + .45 * part * other + .6 * autumn * own, 0., 1.));
    colour = mix(colour, isKind(2.) ? vec3(.075, .055, .29) * (.35 + 1.1 * other) : vec3(.36, .27, .14), head);
    // Only some dry stems look out of the snow.
    cover *= 1. - snow * (1. - .8 * isStalk * step(.93, own));
    if (kind > 0. && !isKind(2.) && grown > .2) {
      // As many flowers a square metre as there are, however far the sheets are apart.
      vec3 many = isKind(3.) ? vec3(7, .42, .12) : isKind(1.) ? vec3(80, .11, .034) : vec3(60, .085, .019);
      float field = isKind(3.) ? 1. : smoothstep(.3, .62, clouds(vec2(at.x, far) * vec2(.35, .16) + seed * 9., 2));
      float spread = many.y * wider, across = at.x + chance(vec2(sheet, 5.)) * 7., column = floor(across / spread), flower = chance(vec2(column + 3000., sheet)), turned = fract(flower * 91.7);
      if (flower < many.x * field * spread * apart * far / wider) {
        float middle = (column + .5 + .3 * (turned - .5)) * spread, stem = growth(vec2(at.x + middle - across, -far));
        vec2 from = vec2(across - middle, at.y - stem * (isKind(3.) ? .88 + .2 * turned : .72 + .42 * fract(flower * 371.))) / (many.z * wider);
        from.y *= isKind(3.) ? 1. : 1.2 + turned;
        float petals = length(from) * (1. + .14 * sin(atan(from.y, from.x) * (isKind(3.) ? 17. : 5.) + turned * 9.)), whole = clamp((1. - petals) * many.z * wider / pixel + .5, 0., 1.);
        if (whole > cover) { cover = whole; colour = bloom(from, turned); open = 1.; }
      }
    }
    if (cover > .01) { seen += left * cover * lit(colour, open); near += left * cover * far; left *= 1. - cover; }
  }
  if (left < .04) return vec4(hazed(seen / (1. - left), ray, near / (1. - left), 0.), near / (1. - left));
  vec4 behind;
  if (end < 75.) {
    vec2 at = to.xz * end; float patches = clouds(at * 3., 5);
    vec3 soil = mix(vec3(.05, .042, .02), vec3(.085, .095, .03), smoothstep(.35, .6, patches));
    behind = vec4(hazed(mix(lit(soil, .25 + .3 * patches), drifts(at), snow), ray, end, 0.), end);
    behind = mix(behind, vec4(hazed(fields(at), ray, end, 0.), end), smoothstep(40., 75., end));
  } else behind = beyond(ray);
  return vec4(hazed(seen / max(.001, 1. - left), ray, near / max(.001, 1. - left), 0.) * (1. - left) + behind.rgb * left, near + behind.w * left);
}

vec4 shade(vec3 ray) {
  sun = normalize(vec3(sunX, sunY, sunZ - 1.));
  direct = sunlight(sun) * .32;
  // A low sun is less yellow than the kit's: dust takes its green, and the sky around it gives some blue.
  direct = mix(direct, dot(direct, vec3(.6, .4, 0)) * vec3(1.2, .6, .33), warm);
  // As the kit's sky gives it, in a fraction of the time.
  above = vec3(.06, .05, -.09) + vec3(.22, .52, 1.23) * sqrt(sun.y);
  through = .16 + 1.1 * pow(max(0., dot(ray, sun)), 5.);
  back = .45 + .35 * max(0., -dot(ray, sun));
  air = open(normalize(vec3(ray.x, .04, ray.z))) * .9;
  air = mix(air, dot(air, vec3(.35, .5, .15)) * vec3(1.25, .9, .6), .5 * warm);
  if (moon > 0.) { direct = vec3(.2, .26, .36); above = vec3(.06, .09, .16); }
  vec4 seen = meadow(ray);
  return vec4(seen.rgb * mix(vec3(1), vec3(1.08, .9, 1.02), warm), seen.w);
}
