// A fire of logs, alone in the dark: the studio adds it to pictures. It stands at the bottom, as tall as the picture.
uniform float seed;

float wood(vec3 at, float turn) {
  vec3 foot = vec3(cos(turn), .08, sin(turn)) * vec3(.42, 1, .42), top = vec3(-cos(turn) * .1, .42, -sin(turn) * .1), way = top - foot;
  return length(at - foot - way * clamp(dot(at - foot, way) / dot(way, way), 0., 1.)) - .055;
}

// How dense the flames are: tongues that tear off above.
float flame(vec3 at) {
  float up = at.y / 1.35, sway = (clouds(vec3(at.y * 1.6 - seed * 3., seed, 1), 2) - .375) * up * 1.1;
  float torn = clouds(vec3(at.x - sway, at.y * .42 - seed, at.z) * 5.5 + seed * 9., 4) - .46;
  float wide = .36 * pow(clamp(1. - up, 0., 1.), .75) * smoothstep(-.12, .18, up);
  return smoothstep(0., .16, wide - length(at.xz - vec2(sway, 0)) + torn * (.35 + 1.2 * up)) * smoothstep(.95, .6, up);
}

vec4 shade(vec3 ray) {
  vec2 at = ray.xy / -ray.z * 1.15; at = vec2(at.x * 1.5, (at.y + .46) * 1.5);
  vec3 seen = vec3(0); float left = 1.;
  for (int i = 0; i < 48 && left > 0.; i++) {
    vec3 here = vec3(at, .5 - (float(i) + chance(vec3(at * 900., turn))) / 48.);
    float near = 9.;
    for (int j = 0; j < 6; j++) near = min(near, wood(here, float(j) * 1.05 + seed));
    if (near < 0.) {
      float ember = smoothstep(.45, .62, clouds(here * 22., 3)) * smoothstep(.5, .1, here.y);
      seen += left * (vec3(.05, .018, .008) + vec3(1.6, .4, .05) * ember); break;
    }
    float hot = flame(here);
    seen += hot * mix(vec3(1, .62, .22), vec3(1, .3, .04), smoothstep(.1, 1.1, here.y + .9 * length(here.xz))) * .2;
  }
  vec2 bed = vec2(at.x / .3, (at.y - .03) / .05);
  seen += vec3(1.4, .32, .04) * exp(-dot(bed, bed)) * smoothstep(.35, .6, clouds(at * 30., 3));
  return vec4(seen, 30.);
}
