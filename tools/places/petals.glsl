// Under cherry trees in bloom, on both sides of a way.
// `lamps` is for the blue hour, when lanterns are lit.
uniform float seed, sunX, sunY, sunZ, pink, lamps, warm, mist;

vec3 sun, direct, above, air;
float through;

// Petals let most of the light through.
vec3 lit(vec3 colour, float open) { return colour * (above * (.35 + .65 * open) + direct * open * (.4 + through)); }

const float apart = 6.5;
vec3 lampAt(float row) { return vec3(mod(row, 2.) < 1. ? -2.5 : 2.7, 2.75 + .35 * chance(vec2(row, seed)), -(4.5 + 2.4 * row)); }

// What the lanterns shine on.
vec3 lampLight(vec3 at) {
  vec3 sum = vec3(0);
  if (lamps > 0.) for (float row = 0.; row < 9.; row++) { vec3 way = at - lampAt(row); sum += 1. / (.12 + dot(way, way)); }
  return sum * lamps * vec3(1, .52, .24) * .22;
}

// How full of blossoms the air is: the crowns meet above the way, and hang down beside it.
float crowns(vec3 at) {
  float arch = at.y - 4.1 + .13 * at.x * at.x - 1.6 * (hills(at.xz * .35 + seed * 3.).x - .5);
  return smoothstep(-.5, 1.1, arch) * smoothstep(4.2, 2.2, arch) * smoothstep(1.7, 2.3, at.y);
}

vec4 ground(vec3 ray, float far) {
  vec2 at = ray.xz * far; float bend = 1.75 + .35 * (hills(at * .4 + seed).x - .5);
  float isWay = smoothstep(bend + .25, bend - .15, abs(at.x)), rough = clouds(at * 5., 5);
  vec3 colour = mix(mix(vec3(.03, .05, .012), vec3(.08, .11, .025), rough), vec3(.2, .18, .16) * (.6 + .7 * rough), isWay);
  // Fallen petals, most where nobody walks.
  at.x += .5 * hills(at.yx * 3.).x; vec2 cell = floor(at / .045); float own = chance(cell + 4000.);
  float lying = .2 + .75 * smoothstep(.35, .65, clouds(at * .8 + seed * 3., 4)) * (1. - .45 * isWay);
  float petal = smoothstep(.3, .18, length(vec2(1, .8 + own) * (fract(at / .045) - .5 - .55 * (vec2(own, fract(own * 37.)) - .5))));
  float small = smoothstep(5., 14., far);
  colour = mix(colour, mix(vec3(.78, .66, .68), vec3(.72, .42, .5), pink * own), mix(petal * step(own, lying), lying * .7, small));
  float spots = smoothstep(.4, .66, clouds(at * 1.5 + sun.xz * 3. + seed, 5));
  return vec4(colour * (above * .6 + direct * (.1 + .9 * spots) * max(.25, sun.y) + lampLight(vec3(at.x, 0, at.y))), far);
}

vec3 beyond(vec3 ray) {
  vec3 seen = sky(ray, sun, 1. + mist) + step(.01, lamps) * mix(vec3(.26, .3, .46), vec3(.07, .14, .36), smoothstep(0., .4, ray.y));
  // Blue between blossoms is a patch once it is out of focus.
  seen = mix(seen, dot(seen, vec3(.3, .5, .2)) * vec3(1.55, .86, .88), step(lamps, .01) * mix(.7, 1., warm));
  float edge = .1 + .12 * abs(ray.x) + .07 * (clouds(vec2(ray.x * 9. + seed, 3.), 4) - .5);
  vec3 trees = lit(mix(vec3(.5, .42, .42), vec3(.5, .28, .34), pink) * (.45 + clouds(ray.xy * 60., 4)), .5);
  return mix(seen, mix(trees, air, .35), smoothstep(edge + .02, edge - .02, ray.y));
}

vec4 shade(vec3 ray) {
  sun = normalize(vec3(sunX, sunY, sunZ - 1.));
  direct = sunlight(sun) * .32;
  direct = mix(direct, dot(direct, vec3(.6, .4, 0)) * vec3(1.2, .66, .4), warm);
  above = sky(vec3(0, 1, 0), sun, 1.) * 2.7;
  air = sky(normalize(vec3(ray.x, .05, ray.z)), sun, 1. + mist);
  if (lamps > 0.) { above += vec3(.13, .19, .38); air += vec3(.16, .22, .42); }
  through = .3 + .9 * pow(max(0., dot(ray, sun)), 4.);

  vec3 to = ray / -ray.z, seen = vec3(0); float left = 1., near = 0., last = 2.6;
  float end = to.y < 0. ? eyes / -to.y : 70.;
  for (int i = 0; i < 84 && left > .03; i++) {
    float far = 2.7 * exp(float(i) * .04); if (far > end) break;
    vec3 at = vec3(0, eyes, 0) + to * far; float sheet = float(i), pixel = far / 1200., cover = 0.; vec3 colour = vec3(0);
    // Trunks stand beside the way, fork, and lean over it.
    float row = floor(far / apart);
    if (row > floor(last / apart)) {
      float side = sign(at.x), own = chance(vec2(row * 2. + side, seed + 7.)), x = abs(at.x) - 3.6 - 1.1 * own, wide = .2 + .1 * own;
      float bough = min(abs(x + .1 * at.y + .12 * sin(at.y * 2. + own * 9.)), at.y > 1.7 ? min(abs(x + .75 * (at.y - 1.7) + .17), abs(x - .55 * (at.y - 1.7) + .17)) + .08 : 9.);
      cover = smoothstep(wide, wide - .04, bough + .035 * at.y);
      colour = mix(vec3(.02, .016, .014), vec3(.075, .06, .05), clouds(at.xy * vec2(9, 4), 3)) * (.5 * above + direct * .35 * step(0., x * side * sun.x) + lampLight(at));
    }
    last = far;
    float full = crowns(at);
    if (full > .01 && cover < .5) {
      float clumps = clouds(at * vec3(.75, 1., .5) + seed * 7., 4), size = .05 * max(1., far / 7.);
      vec2 place = at.xy / size + 50. * chance(vec2(sheet, seed)), cell = floor(place); float own = chance(cell + 5000. + sheet * 31.);
      vec2 off = place - cell - .5 - .25 * (vec2(own, fract(own * 57.)) - .5);
      float dense = smoothstep(.66 - .2 * full, .74 - .2 * full, clumps);
      float blossom = smoothstep(.5, .36, length(off)) * step(fract(own * 91.), dense * .62);
      // Branches rise from the trunks towards the light above the way.
      float slope = .35 + .9 * chance(vec2(sheet, 77.)), along = at.y + slope * abs(at.x) + .16 * sin(at.x * 2.3 + sheet) + 3. * chance(vec2(sheet, 78.));
      float twig = smoothstep(.03, .018, abs(fract(along / 1.9) - .5) * 1.9) * step(mod(sheet, 3.), .5) * full;
      if (blossom > cover) {
        vec3 petals = mix(vec3(.76, .6, .63), vec3(.74, .3, .42), pink * (.35 + .65 * fract(own * 17.)));
        cover = blossom; colour = lit(petals, clamp(.95 - 3.2 * (clumps - .45) - .3 * full + .6 * (fract(own * 7.) - .5), .04, 1.)) + petals * lampLight(at);
      } else if (twig > cover) { cover = twig; colour = vec3(.035, .026, .024) * (above + direct * .5 + lampLight(at)); }
    }
    if (cover > .01) { seen += left * cover * mix(colour, air, 1. - exp(-far * (.0015 + .012 * mist))); near += left * cover * far; left *= 1. - cover; }
  }
  vec4 behind = vec4(0);
  if (left > .02) behind = end < 70. ? ground(to, end) : vec4(beyond(ray), 90.);
  vec4 all = vec4(seen, near) + left * behind;
  if (lamps > 0.) for (float one = 0.; one < 9.; one++) {
    vec3 lamp = lampAt(one) - vec3(0, eyes, 0); float off = length(cross(ray, lamp)) / .17;
    if (off < 1.) all = vec4(vec3(1, .52, .2) * lamps * (1.6 - off), length(lamp));
  }
  return vec4(all.rgb * mix(vec3(1), vec3(1.06, .95, 1.02), warm), all.w);
}
