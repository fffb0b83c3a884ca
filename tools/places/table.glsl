// A table before people: its far edge is the top of the view, and as much is shown as there is room for below.
uniform float seed, plank, red, green, blue, gap;

// Growth rings that a saw has cut along, with pores, rays and a knot here and there.
float woodAt(vec2 at, float own) {
  vec2 knot = vec2(floor(at.x / .9) + .2 + .6 * chance(vec2(floor(at.x / .9), own)), .5) * vec2(.9, plank);
  vec2 to = vec2((at.x - knot.x) * .35, mod(at.y, plank) - knot.y * (.6 + .8 * chance(vec2(own, 3))));
  float off = length(to), isKnot = step(.72, chance(vec2(floor(at.x / .9), own + 7.))) * exp(-off * off / .0005);
  float bend = clouds(vec2(at.x * 1.3, at.y * 9.) + own * 17., 4);
  float across = at.y * 55. + 16. * bend + 9. * isKnot;
  float ring = .5 + .5 * sin(across * 3.2), late = pow(ring, 3.);
  float fibres = clouds(vec2(at.x * 14., at.y * 620.) + own * 31., 3), pores = smoothstep(.62, .8, clouds(vec2(at.x * 45., at.y * 1100.) + own, 2));
  float stain = clouds(at * vec2(2.2, 6.) + own * 5., 4);
  return (1. - .30 * late) * (.72 + .5 * fibres) * (1. - .28 * pores) * (.72 + .56 * stain) * (1. - .6 * isKnot);
}

vec4 shade(vec3 ray) {
  vec2 at = ray.xy / -ray.z * 1.15;
  float down = .5 - at.y, far = 1.35 * .35 / (.35 + down);
  // The planks run away from the viewer: that tells a table from a wall.
  vec2 place = vec2(far + seed * 3.7, at.x * far * 1.1 + 9.);
  float row = floor(place.y / plank), own = chance(vec2(row, seed));
  float side = abs(fract(place.y / plank) - .5) * plank, groove = smoothstep(plank * .5 - gap, plank * .5 - gap * .4, side);
  vec3 wood = vec3(red, green, blue) * (.82 + .36 * own), light = vec3(woodAt(place, own * 40. + row));
  // What is darker in wood is also redder.
  vec3 colour = wood * pow(light, vec3(.9, 1.15, 1.35)) * (1. - .82 * groove);
  // The edge is worn round, and shines.
  float rim = exp(-down / .0035) * (.8 + .5 * noise(vec3(place.y * 30., 1, 1)));
  return vec4(colour * (1. + .8 * rim), 4);
}
