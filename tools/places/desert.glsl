// Great dunes, seen from the shoulder of one of them. By night the moon stands where the sun did, and the Milky Way above.
uniform float seed, way, sunX, sunY, sunZ, high, night;

// The wind piles sand up gently on one side; on the other it slides down as steeply as sand can lie. Between them is a sharp edge.
float ridge(vec2 at, float wide, float own) {
  vec2 rows = at / wide;
  float phase = rows.x + 1.5 * clouds(rows * vec2(.35, .6) + own, 3) + .05 * sin(rows.y * 5. + own);
  float row = floor(phase), f = phase - row, edge = .72;
  float tall = .35 + 1.1 * hills(vec2(row * 7.3 + own, rows.y * .8 + row * 3.1)).x;
  float up = f / edge, down = (1. - f) / (1. - edge);
  return tall * (f < edge ? up * (.35 + .65 * up * (2. - up)) : down * (.75 + .25 * down));
}

float land(vec2 at) {
  vec2 p = mat2(-cos(way), sin(way), sin(way), cos(way)) * at + vec2(seed * 713., seed * 377.);
  float tall = 30. * high * ridge(p, 150., seed) + 2.2 * ridge(turned * p, 44., seed + 9.);
  float far = length(at);
  return (tall - 13. * high) * smoothstep(6., 85., far) + .12 * (hills(at * .3 + seed).x - .5) * smoothstep(3., 8., far);
}

// What the wind draws into sand, as slopes. It fades where it is finer than a pixel.
vec2 ripples(vec2 at, float far) {
  vec2 along = normalize(vec2(.93, .5 * sin(seed * 2.3))), side = vec2(-along.y, along.x);
  vec2 bent = at + .5 * (vec2(clouds(at * .7 + seed, 4), clouds(at * .7 + 31., 4)) - .5);
  float phase = dot(bent, along) * 8.5 + 1.6 * clouds(vec2(dot(at, side) * .9, dot(at, along) * 2.2), 3);
  float f = fract(phase), deep = 1.5 * smoothstep(.3, .68, clouds(at * .3 + seed * 37., 3));
  float slope = mix(f < .68 ? .2 : -.42, .3 * sin((phase - .09) * 2. * pi), .6);
  return along * slope * deep * .62 * smoothstep(32., 5., far);
}

vec3 sunColour(vec3 sun) { return night > 0. ? vec3(.5, .72, 1) * 1.8 : sunlight(sun); }
vec3 openSky(vec3 ray, vec3 sun) {
  if (night > 0.) return mix(vec3(.02, .028, .042), vec3(.003, .005, .011), pow(clamp(ray.y * 1.6, 0., 1.), .6))
    + vec3(.04, .024, .012) * exp(-max(ray.y, 0.) * 14.);
  // Dust in the air takes the green out of a low sun's light.
  return sky(ray, sun, 1.3) * mix(vec3(1), vec3(1.12, .93, 1.08), smoothstep(.35, .05, sun.y))
    * mix(vec3(1), vec3(1.25, .8, .62), smoothstep(.2, .08, sun.y) * exp(-max(ray.y, 0.) * 5.));
}

vec3 heaven(vec3 ray, vec3 sun) {
  vec3 seen = openSky(ray, sun);
  if (night > 0.) {
    float lean = -.5 + .45 * sin(seed * 1.7);
    return seen + (milkyWay(ray, vec3(cos(lean), sin(lean), .1), vec3(.25 * sin(seed * 2.1), .25, -1)) * .42 + stars(ray, .16) * .9) * smoothstep(0., .2, ray.y);
  }
  float veil = smoothstep(.45, .85, clouds(vec2(ray.x, ray.z * 2.6) / (ray.y + .1) * .9 + seed * 5., 7)) * smoothstep(0., .2, ray.y);
  return mix(seen, seen * .9 + sunlight(sun) * .035, veil * .6);
}

vec4 shade(vec3 ray) {
  vec3 sun = normalize(vec3(sunX, sunY, sunZ)), from = vec3(0, eyes, 0);
  float far = 1.2, before = far; bool isLand = false;
  for (int i = 0; i < 360 && far < 5000.; i++) {
    vec3 at = from + ray * far; float up = at.y - land(at.xz);
    if (up < 0.) { isLand = true; break; }
    if (at.y > 60. * high + 10.) break;
    before = far; far += max(up * .6, .03 + far * .015);
  }
  if (isLand) for (int i = 0; i < 7; i++) {
    float middle = (before + far) / 2.; vec3 at = from + ray * middle;
    if (at.y < land(at.xz)) far = middle; else before = middle;
  }
  // Stars are points for every lens.
  if (!isLand) return vec4(heaven(ray, sun), night > 0. ? 4. : 5000.);
  vec3 at = from + ray * far; float e = max(.05, far * .0015), here = land(at.xz);
  vec2 slope = vec2(land(at.xz + vec2(e, 0)) - here, land(at.xz + vec2(0, e)) - here) / e;
  // Sand that slides is smooth.
  slope += ripples(at.xz, far) * smoothstep(.55, .35, length(slope));
  vec3 facing = normalize(vec3(-slope.x, 1, -slope.y));
  float open = 1., along = .6;
  for (int i = 0; i < 50; i++) {
    vec3 w = at + sun * along; float up = w.y - land(w.xz);
    open = min(open, .5 + 26. * up / along);
    if (open < 0. || w.y > 60. * high) break;
    along += max(.5 + along * .04, up * .5);
  }
  float grains = clouds(at.xz * 60., 2) * smoothstep(12., 2., far), patches = clouds(at.xz * .05 + seed, 5);
  vec3 sand = mix(vec3(.36, .19, .1), vec3(.49, .3, .185), patches) * (.85 + .3 * grains);
  vec3 direct = sunColour(sun) * .32, above = openSky(vec3(0, 1, 0), sun) * 1.9, around = openSky(normalize(vec3(-sun.x, .2, -sun.z)), sun);
  // Slopes in the sun throw warm light into the shade.
  vec3 bounced = sand * direct * max(sun.y, .12) * (.75 - .45 * facing.y);
  vec3 seen = sand * (direct * max(0., dot(facing, sun)) * clamp(open, 0., 1.) + above * (.5 + .5 * facing.y) + around * .35 + bounced);
  vec3 haze = 1. - exp(-far * .00011 * vec3(.85, .95, 1.1));
  return vec4(mix(seen, openSky(normalize(vec3(ray.x, .02, ray.z)), sun) * .95, haze), far);
}
