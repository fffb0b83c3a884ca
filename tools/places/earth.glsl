// The earth as it is seen from space.

// Its coasts, in degrees east and north, each closed; 999 parts them.
const vec2 coasts[190] = vec2[](
  vec2(-6, 36), vec2(10, 37), vec2(10, 34), vec2(13, 33), vec2(19, 30), vec2(20, 32.5), vec2(30, 31), vec2(32.5, 30), vec2(37, 20), vec2(39.5, 15.5), vec2(43,
  11.5), vec2(51, 12), vec2(45.5, 2), vec2(39.7, -4), vec2(40.7, -15), vec2(35, -20), vec2(33, -26), vec2(31, -30), vec2(25.5, -34), vec2(18.5, -34), vec2(15,
  -27), vec2(14, -22), vec2(13, -9), vec2(9, -1), vec2(9.5, 4), vec2(3.5, 6.3), vec2(-0.3, 5.5), vec2(-7.5, 4.4), vec2(-13, 8.5), vec2(-17.3, 14.7), vec2(-17,
  21), vec2(-9.7, 30.4), vec2(-6, 36), vec2(999, 0), vec2(49, -12), vec2(50, -16), vec2(47, -25), vec2(44, -24), vec2(44, -17), vec2(49, -12), vec2(999, 0),
  vec2(35, 29.5), vec2(39, 21.5), vec2(45, 12.8), vec2(54, 17), vec2(59.8, 22.5), vec2(56.3, 26.2), vec2(51.5, 25), vec2(48, 30), vec2(56.5, 27), vec2(61.5,
  25.2), vec2(67, 24.5), vec2(72.8, 19), vec2(77.5, 8), vec2(80.3, 15), vec2(88, 22), vec2(95, 16), vec2(100, 10), vec2(104, 1.5), vec2(103, 13), vec2(109,
  12), vec2(108, 21), vec2(121, 30), vec2(122, 40), vec2(140, 50), vec2(160, 60), vec2(180, 68), vec2(70, 73), vec2(40, 67), vec2(10, 62), vec2(5, 59),
  vec2(8, 55), vec2(2, 50), vec2(-4, 48), vec2(-1, 44), vec2(-9, 43), vec2(-9, 37), vec2(-5.5, 36.2), vec2(0, 39), vec2(3, 42), vec2(9, 44), vec2(12, 42),
  vec2(16, 38), vec2(13.5, 45), vec2(19, 42), vec2(23, 37), vec2(24, 40), vec2(29, 41), vec2(28, 45.5), vec2(41, 42), vec2(36, 41.5), vec2(27, 38), vec2(30,
  36.5), vec2(36, 36.5), vec2(34.5, 31.5), vec2(35, 29.5), vec2(999, 0), vec2(-77, 8), vec2(-72, 12), vec2(-62, 10.5), vec2(-52, 5), vec2(-50, 0), vec2(-44,
  -2.5), vec2(-35, -6), vec2(-39, -14), vec2(-41, -22), vec2(-48, -26), vec2(-54, -34), vec2(-57, -38), vec2(-62, -39), vec2(-65, -43), vec2(-69, -51),
  vec2(-68, -55), vec2(-74, -52), vec2(-73, -40), vec2(-71, -30), vec2(-70, -18), vec2(-76, -14), vec2(-81, -5), vec2(-80, 1), vec2(-78, 3), vec2(-77, 8),
  vec2(999, 0), vec2(-77, 8), vec2(-83, 9.5), vec2(-83.5, 15), vec2(-88, 16), vec2(-87, 21), vec2(-91, 18.5), vec2(-97, 20), vec2(-97, 27), vec2(-90, 29.5),
  vec2(-84, 30), vec2(-81, 25), vec2(-81, 31), vec2(-76, 35), vec2(-74, 40.5), vec2(-70, 42), vec2(-66, 45), vec2(-60, 47), vec2(-65, 50), vec2(-56, 52),
  vec2(-64, 60), vec2(-78, 62), vec2(-77, 56), vec2(-80, 51), vec2(-85, 55), vec2(-94, 59), vec2(-85, 68), vec2(-110, 68), vec2(-130, 70), vec2(-157, 71),
  vec2(-166, 65), vec2(-160, 58.5), vec2(-150, 60), vec2(-135, 58), vec2(-124, 48), vec2(-124, 40), vec2(-120.5, 34.5), vec2(-117, 32), vec2(-110, 23),
  vec2(-113, 31), vec2(-105.5, 21), vec2(-95, 16), vec2(-86, 12.5), vec2(-80, 7.5), vec2(-77, 8), vec2(999, 0), vec2(-45, 60), vec2(-22, 70), vec2(-20, 81),
  vec2(-60, 81), vec2(-68, 76), vec2(-54, 69), vec2(-45, 60), vec2(999, 0), vec2(114, -22), vec2(122, -18), vec2(130, -12), vec2(136, -12), vec2(140, -17),
  vec2(142, -11), vec2(146, -19), vec2(153, -27), vec2(150, -37), vec2(140, -38), vec2(131, -31.5), vec2(115, -34), vec2(114, -22), vec2(999, 0));

bool isLand(vec2 at) {
  bool isIn = at.y < -71.;
  for (int i = 1; i < coasts.length(); i++) {
    vec2 a = coasts[i - 1], b = coasts[i];
    if (a.x < 999. && b.x < 999. && (a.y > at.y) != (b.y > at.y) && at.x < a.x + (at.y - a.y) / (b.y - a.y) * (b.x - a.x)) isIn = !isIn;
  }
  return isIn;
}

// What lies on the ground at a point of the globe: sea, deserts, woods, ice.
vec3 groundAt(vec3 p) {
  float rough = clouds(p * 14., 6) - .5;
  vec2 at = degrees(vec2(atan(p.x, p.z), asin(p.y))) + 7. * vec2(clouds(p * 9., 6) - .5, clouds(p * 9. + 5., 6) - .5);
  if (!isLand(at)) return mix(vec3(.004, .016, .05), vec3(.006, .035, .075), smoothstep(.1, .3, rough));
  float north = abs(at.y + 12. * rough);
  vec3 dry = mix(vec3(.36, .22, .11), vec3(.27, .14, .07), smoothstep(-.15, .2, rough));
  vec3 green = mix(vec3(.022, .05, .014), vec3(.07, .08, .03), smoothstep(-.2, .2, rough));
  vec3 seen = mix(green, dry, smoothstep(9., 17., north) * smoothstep(40., 30., north));
  return mix(seen, vec3(.75), smoothstep(58., 68., north));
}

// Clouds in bands and whirls, as winds draw them: few over the deserts, many where it rains. From close by, smaller ones are seen.
float cloudsOver(vec3 p, int depth) {
  float north = abs(degrees(asin(clamp(p.y, -1., 1.)))), finer = depth > 8 ? 2.6 : 1.;
  float wet = .1 * exp(-north * north / 90.) + .13 * smoothstep(28., 48., north) - .05;
  vec3 q = p * finer, bent = q + .22 * (vec3(clouds(q * 2.6, 4), clouds(q * 2.6 + 7., 4), clouds(q * 2.6 + 15., 4)) - .5);
  bent += .05 * (vec3(clouds(bent * 9., 4), clouds(bent * 9. + 7., 4), clouds(bent * 9. + 15., 4)) - .5);
  return smoothstep(.47, .72, clouds(bent * vec3(4.5, 7.5, 4.5) + 3., depth) + wet);
}

// `middle` is the way to it, `size` its radius, `east` the side that is seen, in degrees. The last part tells what is it and what only its air.
vec4 earthAt(vec3 ray, vec3 sun, vec3 middle, float size, float east, float lean, int depth) {
  vec3 centre = middle / sin(size); float b = dot(centre, ray), off = sqrt(max(0., dot(centre, centre) - b * b));
  vec3 side = normalize(cross(vec3(sin(lean), cos(lean), 0), middle)), up = cross(middle, side);
  if (off > 1.) return vec4(vec3(.18, .46, 1.1) * exp(-(off - 1.) * 139.) * smoothstep(-.25, .35, dot(normalize(ray * b - centre), sun)), 0.);
  vec3 on = ray * (b - sqrt(1. - off * off)) - centre;
  float a = radians(east);
  vec3 p = vec3(dot(on, side), dot(on, up), -dot(on, middle)); p.xz = mat2(cos(a), -sin(a), sin(a), cos(a)) * p.xz;
  float day = dot(on, sun), white = cloudsOver(p, depth), thin = cloudsOver(p + .012, depth - 2);
  float light = smoothstep(-.06, .12, day) * max(day, 0.) + .0006, grazing = 1. - max(0., -dot(on, ray));
  vec3 seen = groundAt(p) * (1. - .45 * thin), halfway = normalize(sun - ray);
  // The sun glitters on the sea.
  seen += vec3(1., .85, .6) * .1 * pow(max(0., dot(on, halfway)), 60.) * step(seen.r, seen.b);
  seen = mix(seen, vec3(.8, .82, .85), white * .95);
  vec3 air = vec3(.05, .13, .34) * (.22 + 1.5 * pow(grazing, 3.));
  return vec4((seen * (1. - .5 * pow(grazing, 4.)) + air) * light * 3.2 * mix(vec3(1.15, .8, .6), vec3(1), smoothstep(0., .3, day)), 1.);
}
