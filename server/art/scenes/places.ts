/*
 * Composes whole scenes from a few settings. Each function builds a sky first; most then pass it
 * with height, ground, light and camera to `paintLand`, while `cloudSea` paints the sky itself and
 * lays banks of cloud over it. The disc in the sky and the light on the ground are set separately,
 * so moving the disc does not turn the shadows.
 */
import { color, mix, smooth } from '../kit/color.ts';
import { Picture, type Size } from '../kit/picture.ts';
import { clouds, noise, ridges } from '../kit/random.ts';
import { cloudBank } from './cumulus.ts';
import { paintLand } from './land.ts';
import { aurora, makeSky, type Sun } from './sky.ts';

/**
 * Scenes read only some of these fields: `ahead` moves just `meadow` and `desert`, `flooded`
 * counts only in `moon`, and `cloudSea` does not use `time`.
 */
export interface View {
  seed?: number;
  /** Runs from 0; clouds, water and light move with it. */
  time?: number;
  horizon?: number;
  /**
   * Replaces single fields of the scene's own disc and keeps the rest. In `moon` it places the
   * planet instead, and `arctic` does not read it.
   */
  sun?: Partial<Sun>;
  /** How far the camera has moved. */
  ahead?: number;
  aside?: number;
  /** Fills the plains of the moon with a silver sea. */
  flooded?: boolean;
}

const glow = (hex: string, strength: number) => color(hex, strength);

/** Rolling meadows against a low sun. */
export function meadow(
  size: Size,
  { seed = 3, time = 0, horizon = 0.5, sun, ahead = 0, aside = 0 }: View = {},
): Picture {
  const low: Sun = { across: 0.16, up: 0.1, color: glow('#ffb066', 1.5), size: 0.04, halo: 0.34, ...sun };
  const sky = makeSky({
    colors: [
      [0, glow('#ffbe78', 1.15)],
      [0.12, glow('#ff9f66', 0.95)],
      [0.34, glow('#d9807c', 0.62)],
      [0.7, glow('#5d5f96', 0.42)],
    ],
    sun: low,
    clouds: [{ amount: 0.44, lit: glow('#ffc28a', 1.15), shade: glow('#8a5a78', 0.55), seed, drift: time * 0.06 }],
  });
  return paintLand(size, {
    sky,
    // The last term is only 0.006 high, but its high frequency makes slopes steep enough to catch
    // the light as grain.
    height: (x, z) => clouds(x * 0.24 + seed, z * 0.2, 1, 3) * 2.2 - 1.45 + 0.006 * noise(x * 60, z * 60),
    ground: (x, z) =>
      mix(glow('#5f5a20', 1), glow('#d9a743', 1), noise(x * 46, z * 7) * 0.6 + 0.4 * noise(x * 2, z * 2, 4)),
    sun: { color: glow('#ffae62', 3.2), from: [0.3, 0.24, 0.92] },
    ambient: [0.26, 0.2, 0.26],
    haze: { color: glow('#ffb27a', 1), distance: 11 },
    camera: { x: aside, z: ahead, y: 0.3, horizon },
  });
}

/** Snowfields under northern light. */
export function arctic(size: Size, { seed = 5, time = 0, horizon = 0.62, aside = 0 }: View = {}): Picture {
  // `aurora` needs the last argument to read its colors, because its default turns them all into
  // black.
  const sky = makeSky({
    colors: [
      [0, glow('#1f5a64', 0.6)],
      [0.25, glow('#0e2444', 0.5)],
      [0.8, glow('#060a1a', 0.5)],
    ],
    stars: 0.8,
    extra: aurora(time, 0.8, '#3dffb0', '#a04bff', (hex) => glow(hex, 0.85)),
  });
  return paintLand(size, {
    sky,
    // The ridges grow from nothing at z 4 to full height at z 13, which leaves low snowfields
    // before the camera.
    height: (x, z) =>
      ridges(x * 0.2 + 9, z * 0.2, 7, seed) * 3.4 * smooth(4, 13, z) + clouds(x * 0.5, z * 0.5, 3, 5) * 0.5 - 0.35,
    // Snow holds up to `steep` 0.32, a slope of about 47 degrees, and is all rock from 0.6, about
    // 66 degrees.
    ground: (_x, _z, _y, steep) => mix(glow('#e4edf6', 1), glow('#4a5a70', 1), smooth(0.32, 0.6, steep)),
    sun: { color: glow('#86ffd6', 0.55), from: [-0.6, 0.5, 0.4] },
    ambient: [0.06, 0.1, 0.19],
    haze: { color: glow('#1d5a5a', 0.45), distance: 26 },
    camera: { x: aside, y: 0.5, horizon },
  });
}

/** Dunes with sharp crests. */
export function desert(
  size: Size,
  { seed = 1, time = 0, horizon = 0.44, sun, ahead = 0, aside = 0 }: View = {},
): Picture {
  const high: Sun = { across: -0.22, up: 0.2, color: glow('#ffd9a0', 1.2), size: 0.035, halo: 0.26, ...sun };
  const sky = makeSky({
    colors: [
      [0, glow('#ffcf9c', 1.05)],
      [0.2, glow('#f0a27a', 0.85)],
      [0.6, glow('#5f7fae', 0.65)],
    ],
    sun: high,
    clouds: [
      {
        amount: 0.22,
        lit: glow('#fff0d8', 1),
        shade: glow('#c99a8a', 0.8),
        seed: 4,
        streaks: true,
        drift: time * 0.05,
      },
    ],
  });
  // `along` counts dunes and `share` is the place within one. The crest climbs until 0.74 and
  // drops over the remaining quarter, which gives the sharp lee side. It is 0 at both ends, so
  // there is no jump where `share` wraps. Before bending, dunes lie 1 / 0.42, about 2.4, apart in
  // z.
  const dune = (x: number, z: number) => {
    const along = z * 0.42 + Math.sin(x * 0.4 + seed) * 1.1 + clouds(x * 0.2, z * 0.2, seed, 3) * 3;
    const share = along - Math.floor(along);
    const crest = share < 0.74 ? smooth(0, 0.74, share) : 1 - smooth(0.74, 1, share);
    return crest * 0.95 + clouds(x * 0.1, z * 0.1, 4, 2) * 1.7 - 1.15;
  };
  return paintLand(size, {
    sky,
    // Adds fine ripples to the sand; the noise inside the sine bends them, so they do not run in
    // straight lines.
    height: (x, z) => dune(x, z) + 0.0035 * Math.sin(x * 5 + z * 34 + clouds(x * 2, z * 2, 1, 3) * 8),
    ground: () => glow('#dd9558', 1),
    sun: { color: glow('#ffd09a', 2.5), from: [-0.82, 0.3, 0.3] },
    ambient: [0.24, 0.22, 0.36],
    haze: { color: glow('#ffcfa0', 1), distance: 34 },
    camera: { x: aside, z: ahead, y: 0.95, horizon },
  });
}

/**
 * Ordered from back to front, as later banks are laid over earlier ones. `top` is added to the
 * horizon, so negative values rise above it.
 */
const banks = [
  { top: -0.1, heap: 0.1, lit: '#ffd2b0', shade: '#c48aa6' },
  { top: -0.03, heap: 0.16, lit: '#ffe0c8', shade: '#a072a6' },
  { top: 0.1, heap: 0.24, lit: '#fff0e2', shade: '#7f66ac' },
  { top: 0.28, heap: 0.34, lit: '#fff4ea', shade: '#62589f' },
];

/** Heaped clouds in evening light, seen from above. */
export function cloudSea(size: Size, { seed = 1, horizon = 0.6, sun, aside = 0 }: View = {}): Picture {
  const { width, height } = size;
  const low: Sun = { across: 0.17, up: 0.13, color: glow('#ffd0a0', 1.4), size: 0.042, halo: 0.3, ...sun };
  const sky = makeSky({
    colors: [
      [0, glow('#ffc9a0', 1.1)],
      [0.16, glow('#f9a89c', 0.82)],
      [0.46, glow('#7a80c8', 0.6)],
      [0.8, glow('#3a4a94', 0.5)],
    ],
    sun: low,
    stars: 0.12,
  });
  // Picture rows count down from the top, the sky counts up from the horizon; rows below it take
  // the horizon color.
  const picture = Picture.paint(size, (x, y) => sky((x - width / 2) / height, Math.max(0, horizon - y / height)));
  for (const [index, { top, heap, lit, shade }] of banks.entries()) {
    // Nearer banks shift more when the camera moves aside, 0.25 for the first and 1.45 for the
    // last, which gives depth. Light comes from the side where the disc stands; an `across` of 0
    // counts as right.
    const bank = {
      seed: seed * 10 + index,
      top: horizon + top,
      heap: (heap * height) / width / 1.5,
      lit: glow(lit, 1.08),
      shade: glow(shade, 0.66),
      sun: [Math.sign(low.across || 1) * 0.55, -0.55, 0.35] as const,
      shift: aside * (0.25 + index * 0.4),
    };
    picture.over(cloudBank(size, bank));
  }
  return picture;
}

/** Craters in hard light, with a blue planet in the black sky. */
export function moon(size: Size, { seed = 4, horizon = 0.6, sun, time = 0, aside = 0, flooded }: View = {}): Picture {
  // Only the place and size are used below; a given color or halo has no effect.
  const planet = { across: 0.12, up: 0.34, size: 0.15, ...sun };
  const sky = makeSky({
    colors: [[0, glow('#05070f', 0.4)]],
    stars: 1,
    // Measures in radii from the planet's middle. Outside the disc it adds just a blue rim to the
    // sky; inside it replaces the sky, stars included.
    extra: (across, up, found) => {
      const [x, y] = [(across - planet.across) / planet.size, (up - planet.up) / planet.size];
      const far = Math.hypot(x, y);
      const rim = Math.exp(-Math.max(0, far - 1) * 9) * 0.5;
      if (far > 1) return [found[0] + 0.08 * rim, found[1] + 0.28 * rim, found[2] + 0.7 * rim];
      // Height of the sphere towards the viewer: 1 in the middle, 0.8 at `far` 0.6, 0 at the edge.
      // The return above keeps the root real.
      const z = Math.sqrt(1 - far * far);
      const lit = smooth(-0.1, 0.9, -0.62 * x + 0.5 * y + 0.6 * z);
      // The angle around the sphere serves as longitude, so the map narrows towards the edge and
      // `time` turns the planet.
      const [u, v] = [Math.atan2(x, z) + time * 0.3, y * 1.4];
      const land = smooth(0.5, 0.56, clouds(u * 2.1 + 4, v * 2.1, 9, 5));
      const white = smooth(0.48, 0.7, clouds(u * 3 + v * 2 + time * 0.1, v * 5, 14, 6));
      const surface = mix(mix(glow('#0d3f94', 1), glow('#4d7a3c', 0.8), land), [1, 1, 1], white);
      // The view passes through more air near the edge: 0 in the middle, about 0.22 at z 0.5, 1 at
      // the rim.
      const air = (1 - z) ** 2.2;
      return mix(
        [surface[0] * lit * 1.25, surface[1] * lit * 1.25, surface[2] * lit * 1.25],
        [0.2, 0.5, 1.2],
        air * lit * 0.8,
      );
    },
  });
  // Sums four sizes of crater, each on its own grid; at scale 0.28 a cell is about 3.6 wide.
  // Middle, radius and presence come from noise at the cell's corner, so all points of a cell
  // agree on its crater.
  const craters = (x: number, z: number) => {
    let sum = 0;
    for (const [scale, deep] of [
      [0.28, 0.5],
      [0.8, 0.2],
      [2.1, 0.07],
      [5, 0.024],
    ] as const) {
      const [u, v] = [x * scale, z * scale];
      const [left, top] = [Math.floor(u), Math.floor(v)];
      const [cx, cy] = [0.3 + 0.4 * noise(left, top, 60 + seed), 0.3 + 0.4 * noise(left, top, 61)];
      const far = Math.hypot(u - left - cx, v - top - cy) / (0.12 + 0.17 * noise(left, top, 62));
      // The first part raises a rim, the second digs the bowl. In the middle they give 0.4 - 0.9 =
      // -0.5 times `deep`, so -0.25 for the largest; the last factor leaves some cells empty.
      sum +=
        deep * (smooth(1.35, 1, far) * 0.4 - smooth(1.05, 0.45, far) * 0.9) * smooth(0.2, 0.3, noise(left, top, 63));
    }
    return sum;
  };
  // Haze with distance 4000 covers only about 2 percent at the default far end of 90, so remote
  // ground stays crisp.
  return paintLand(size, {
    sky,
    height: (x, z) =>
      craters(x, z) +
      clouds(x * 0.3, z * 0.3, seed, 6) * 0.9 +
      ridges(x * 0.1, z * 0.1, 5, 7) * 2.4 * smooth(9, 20, z) -
      0.6,
    ground: (x, z) => mix(glow('#8d8a8c', 1), glow('#c9c4c0', 1), clouds(x * 2, z * 2, 5, 3)),
    sun: { color: [2.1, 2, 1.85], from: [-0.75, 0.34, 0.1] },
    ambient: [0.035, 0.045, 0.075],
    haze: { color: [0, 0, 0], distance: 4000 },
    camera: { x: aside, y: 0.75, horizon },
    water: flooded ? { level: 0.12, color: [0.05, 0.06, 0.08], ripples: 0.8 } : undefined,
  });
}
