// A ball of glass on a table, close by. PART 0 is all but the photo in it, PART 1 tells how much of that is seen where.
// SEASON is 0 for solid crystal; else a globe of water holds snow, spring, summer or autumn.
#include forms
uniform float seed, red, grn, blu, woodRed, woodGrn, woodBlu, day, warm;

const float size = .2165, foot = -.25;
const vec3 middle = vec3(0, .03, -1);
const vec3 key = vec3(-.62, .66, .42);

// The room behind, and a lamp that glass and varnish mirror.
vec3 roomAt(vec3 ray) {
  vec3 glow = vec3(0);
  // A long lamp above on the left, so that glass mirrors it near its rim and on no face.
  const vec3 lamp = normalize(vec3(-.64, .64, -.42)), along = normalize(vec3(1, 1, 0));
  vec2 off = abs(vec2(dot(ray, along), dot(ray, cross(along, lamp))));
  if (dot(ray, lamp) > 0.) glow = smoothstep(.62, .4, off.x) * smoothstep(.13, .05, off.y) * mix(vec3(2.6, 1.9, 1.2), vec3(4.2, 4.3, 4.5), day);
  if (ray.z > 0.) return vec3(red, grn, blu) * .35 + glow;
  vec2 at = ray.xy / max(.08, -ray.z);
  vec3 seen = vec3(red, grn, blu) * (.5 + .7 * clouds(at * 1.6 + seed, 3)) * max(.5, 1.15 - .5 * length(at));
  // By day, a window with a garden; by night, lamps.
  vec2 window = abs(at - vec2(.24, .2));
  if (day > .5 && window.x < .15 && window.y < .24 && min(abs(window.x - .075), window.y) > .006) seen = gardenAt(ray) * .9;
  return seen + glow;
}
vec3 lampsAt(vec3 ray) {
  vec2 at = ray.xy / max(.08, -ray.z) * 15.; vec2 own = floor(at); float kind = chance(own + 100. + seed * 7.);
  vec2 off = at - own - .2 - .6 * vec2(chance(own + 200.), chance(own + 300.));
  vec3 colour = mix(mix(vec3(1., .3, .14), vec3(.25, .5, 1.), step(.5, fract(kind * 17.))), vec3(1., .55, .2), step(1. - warm, fract(kind * 53.)));
  return ray.z < 0. && kind > .5 && length(off) < .11 ? colour * 9. : vec3(0);
}

// What a ray meets: the table, the foot of turned wood, the ball.
float turnedWood(vec3 at) {
  vec2 q = vec2(length(at.xz - middle.xz), at.y - foot);
  vec2 low = abs(q - vec2(.088, .014)) - vec2(.088, .010), neck = abs(q - vec2(.076, .055)) - vec2(.076 - .012 * sin(clamp((q.y - .02) / .06, 0., 1.) * pi), .045), top = abs(q - vec2(.079, .094)) - vec2(.079, .006);
  float a = length(max(low, 0.)) + min(max(low.x, low.y), 0.) - .006, b = length(max(neck, 0.)) + min(max(neck.x, neck.y), 0.), c = length(max(top, 0.)) + min(max(top.x, top.y), 0.) - .005;
  return min(a, min(b, c));
}
float bedHigh(vec2 at) { return middle.y - size * .58 + .024 * (hills(at * 14. + seed).x - .5) + .009 * (hills(at * 34.).x - .5); }

vec3 bedAt(vec3 at) {
  float fine = noise(at * 260.), rough = noise(at * 90.);
#if SEASON == 2
  return mix(mix(vec3(.04, .1, .02), vec3(.17, .27, .07), fine), vec3(.95, .55, .62), smoothstep(.72, .78, rough));
#elif SEASON == 3
  return vec3(.86, .7, .46) * (.82 + .3 * fine);
#elif SEASON == 4
  return mix(vec3(.5, .13, .03), vec3(.9, .5, .08), rough) * (.55 + .7 * fine);
#else
  return vec3(1., 1.08, 1.2);
#endif
}

vec4 shade(vec3 ray) {
  Hit hit = Hit(40., vec3(0), 0); vec3 from = vec3(0);
  float down = foot / ray.y; if (ray.y < 0. && -ray.z * down < 2.3) hit = Hit(down, vec3(0, 1, 0), 1);
  ball(hit, from, ray, middle, size, 2);
  float far = .7;
  for (int i = 0; i < 70 && far < 1.3; i++) { float free = turnedWood(ray * far); if (free < .0004) break; far += free * .8; }
  if (far < 1.3 && far < hit.far + (hit.of == 2 ? .0 : 9.)) {
    vec3 at = ray * far; vec2 e = vec2(.0006, -.0006);
    hit = Hit(far, normalize(e.xyy * turnedWood(at + e.xyy) + e.yyx * turnedWood(at + e.yyx) + e.yxy * turnedWood(at + e.yxy) + e.xxx * turnedWood(at + e.xxx)), 3);
  }
  vec3 at = ray * hit.far, seen = roomAt(ray) + lampsAt(ray), wood = vec3(woodRed, woodGrn, woodBlu);
  vec3 sun = mix(vec3(1.1, .72, .42), vec3(1.25, 1.22, 1.15), day), around = vec3(.3, .27, .25) + .5 * vec3(red, grn, blu);
  float cover = 0., away = 80.;
  if (hit.of == 1) {
    float off = length((at.xz - middle.xz) * vec2(1, 1.1)), shadow = 1. - .82 * smoothstep(.34, .15, off);
    float cast_ = 1. - .5 * smoothstep(.17, .05, length(at.xz - middle.xz - vec2(.2, -.13)) - .06);
    vec3 colour = boards(at.zx * vec2(1, .6) + 9.3, .21, vec3(.30, .17, .09));
    vec3 up = vec3(ray.x, -ray.y, ray.z);
    seen = colour * (sun * .75 * cast_ + around) * shadow + mirrored(ray, vec3(0, 1, 0)) * .55 * roomAt(up) * shadow; away = 4. * hit.far;
  }
  if (hit.of == 3) {
    vec3 to = reflect(ray, hit.facing); float open = .45 + .55 * smoothstep(0., .05, at.y - foot), grain = clouds(vec2(atan(at.x, at.z + 1.) * 9., at.y * 160.), 4);
    bool isBrass = at.y - foot > .086;
    vec3 colour = isBrass ? vec3(.72, .46, .16) : wood * (.7 + .6 * grain);
    seen = colour * (sun * max(0., dot(hit.facing, normalize(key))) + around * (.7 + .3 * hit.facing.y)) * open * (isBrass ? .5 : 1.) + roomAt(to) * (isBrass ? colour * .8 : vec3(mirrored(ray, hit.facing) * .8)); away = 4.;
  }
  if (hit.of == 2) {
    vec3 facing = hit.facing, bent = refract(ray, facing, SEASON > 0 ? .75 : .66);
    float edge = 1. - max(0., -dot(ray, facing)), through_ = 1. - mirrored(ray, facing), long_ = -2. * dot(bent, facing) * size;
    vec3 end = at + bent * long_, inward = (middle - end) / size, out_ = refract(bent, inward, SEASON > 0 ? 1.333 : 1.5);
    // Behind the photo, the room stands on its head.
    vec3 ring = dot(out_, out_) < .1 ? vec3(0) : roomAt(out_) * 1.3;
    cover = smoothstep(.80, .56, edge);
    seen = ring * (1. - cover) * (1. - .5 * edge);
#if SEASON
    float lit = 1.;
    // A bed of snow, grass, sand or leaves, and what drifts before the photo.
    float begin = chance(floor(ray.xy * 40000.));
    for (int i = 0; i < 32; i++) {
      vec3 in_ = at + ray * (float(i) + begin) / 32. * size * 1.1;
      if (in_.y < bedHigh(in_.xz) && lit > .5 && in_.z > middle.z - .02) {
        vec2 slope = .024 * 14. * hills(in_.xz * 14. + seed).yz + .009 * 34. * hills(in_.xz * 34.).yz;
        float open = max(0., dot(normalize(vec3(-slope.x, 1., -slope.y)), normalize(key)));
        seen = bedAt(in_) * (sun * (.12 + .75 * open) + around * .7) * (.94 + .1 * chance(floor(in_ * 900.))); cover = 0.; lit = 0.;
      }
    }
    for (int layer = 0; layer < 4; layer++) {
      vec2 q = (at.xy + .02 * float(layer)) * (26. + 5. * float(layer)), own = floor(q); float kind = chance(own + 400. + float(layer) * 31. + seed);
      float off = length(q - own - .3 - .4 * vec2(chance(own + 500.), chance(own + 600.))), flake = smoothstep(.13, .05, off * (1. + kind)) * step(.72, kind) * lit * smoothstep(.6, .35, edge);
      // Faces are in the middle.
      flake *= smoothstep(.5, .8, length(at.xy - middle.xy) / size);
      seen = mix(seen, SEASON == 1 ? vec3(1.1) : SEASON == 2 ? vec3(1., .5, .6) : SEASON == 3 ? vec3(1.3, .95, .4) : vec3(.9, .3, .05), flake); cover *= 1. - flake;
    }
#endif
    seen = seen * through_ + roomAt(reflect(ray, facing)) * (1. - through_) * 2.4;
    cover *= through_; away = 4.;
  }
  if (hit.of == 0) away = 60.;
#if PART
  return vec4(vec3(cover * .6), 4.);
#else
  return vec4(seen, away);
#endif
}
