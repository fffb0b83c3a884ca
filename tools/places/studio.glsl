// A photographer's studio: a canvas painted by hand hangs down and runs on over the floor, with a soft lamp on it.
uniform float red, grn, blu, strokes, lampX, lampY, wide, seed;

const float deep = 5.6, bend = 1.3;

// Where a ray meets the canvas: how far, and how high it faces.
vec2 canvasAt(vec3 ray) {
  float far = deep / -ray.z, ground = ray.y < 0. ? eyes / -ray.y : 99.;
  vec2 middle = vec2(bend - deep, bend), from = vec2(0, eyes) - middle, way = vec2(ray.z, ray.y);
  float a = dot(way, way), b = dot(from, way), round_ = (-b + sqrt(max(0., b * b - a * (dot(from, from) - bend * bend)))) / a;
  vec2 at = from + way * round_;
  if (at.x < 0. && at.y < 0.) return vec2(round_, -at.y / bend);
  return ground < far ? vec2(ground, 1) : vec2(far, 0);
}

vec4 shade(vec3 ray) {
  vec2 met = canvasAt(ray); vec3 at = ray * met.x + vec3(0, eyes, 0);
  // The cloth's own measure, which goes on around the bend.
  vec2 cloth = vec2(at.x, at.y - (at.z + deep)) + seed * 7.3;
  vec2 warped = cloth + .5 * vec2(clouds(cloth * 1.1, 4), clouds(cloth * 1.1 + 31., 4));
  float blots = clouds(warped * 1.25, 6) - .48, brush = clouds(warped * vec2(5., 2.4), 5) - .48, fine = clouds(turned * warped * vec2(16., 7.), 4) - .48;
  vec3 paint = vec3(red, grn, blu);
  float tone = 1. + strokes * (1.9 * blots + .55 * brush + .22 * fine);
  // Under the last coat another shows, a little warmer or cooler.
  paint *= max(.2, tone) * mix(vec3(1), vec3(1.12, 1., .86), strokes * 2.4 * (clouds(warped * .9 + 70., 3) - .48));
  vec2 off = (vec2(at.x, at.y) - vec2(lampX, lampY)) / vec2(wide, wide * .92);
  float pool = exp(-dot(off, off)), fill = .16 + .05 * at.y;
  float floor_ = met.y * (.30 + .34 * exp(-dot(at.xz - vec2(lampX * .6, -3.9), at.xz - vec2(lampX * .6, -3.9)) / 5.));
  float light = mix(fill + 1.05 * pool, fill + floor_, met.y * .85);
  return vec4(paint * light * mix(vec3(1), vec3(1.03, 1., .95), pool), met.x);
}
