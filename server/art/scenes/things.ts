/*
 * Makes scenery as SVG from seeded random numbers. `forest` returns markup for its caller to
 * render, while `drifting` renders its own in three layers of depth. Both draw numbers in a fixed
 * order, so a seed repeats its shapes, and an added or moved call of `random` changes everything
 * after it.
 */
import { blur } from '../kit/blur.ts';
import { Picture, type Size } from '../kit/picture.ts';
import { seeded } from '../kit/random.ts';

const rounded = (value: number) => Math.round(value * 10) / 10;

/** One pine, its foot at x, y. */
function pine(x: number, y: number, tall: number, random: () => number): string {
  const wide = tall * (0.17 + 0.05 * random());
  let left = '';
  let right = '';
  const rows = 11;
  // Goes from tip to foot. The right side is appended and the left side put in front, so the
  // joined path runs down one side and back up the other. The last row ends 0.06 of the height
  // above the foot and leaves a short trunk.
  for (let row = 1; row <= rows; row++) {
    const share = row / rows;
    const level = y - tall * (1 - share * 0.94);
    const reach = wide * share ** 0.85 * (0.8 + 0.4 * random());
    right += `L${rounded(x + reach)} ${rounded(level + tall * 0.02)}L${rounded(x + reach * 0.45)} ${rounded(level - tall * 0.012)}`;
    left = `L${rounded(x - reach * 0.45)} ${rounded(level - tall * 0.012)}L${rounded(x - reach)} ${rounded(level + tall * 0.02)}${left}`;
  }
  return `M${rounded(x)} ${rounded(y - tall)}${right}L${rounded(x + tall * 0.012)} ${rounded(y)}L${rounded(x - tall * 0.012)} ${rounded(y)}${left}Z`;
}

export interface Forest {
  seed: number;
  /** Where the feet stand, and how tall the trees are, in heights of the picture. */
  foot: number;
  /**
   * Single trees vary from 0.6 to 1.1 of this.
   */
  tall: number;
  count: number;
  color: string;
  opacity?: number;
}

/** A row of pines as SVG. */
export function forest({ width, height }: Size, { seed, foot, tall, count, color, opacity = 1 }: Forest): string {
  const random = seeded(seed);
  let path = '';
  for (let tree = 0; tree < count; tree++) {
    // Spreads the row from 5 percent before the left edge to 5 percent past the right, so no gap
    // shows at the sides.
    const x = ((tree + random() * 0.9) / count) * width * 1.1 - width * 0.05;
    path += pine(x, (foot + (random() - 0.5) * 0.02) * height, tall * height * (0.6 + 0.5 * random()), random);
  }
  // Feet stray by up to 0.01 from `foot`; starting 0.012 higher makes the ground cover them all.
  const ground = `<rect y="${(foot - 0.012) * height}" width="${width}" height="${height}" fill="${color}"/>`;
  // Opacity sits on the group, so overlapping trees and ground do not show through one another.
  return `<g opacity="${opacity}"><path d="${path}" fill="${color}"/>${ground}</g>`;
}

export interface Flight {
  seed: number;
  count: number;
  colors: readonly string[];
  /** Size of the nearest, in widths of the picture. */
  size: number;
  shape: 'petal' | 'snow' | 'leaf' | 'spark';
  time?: number;
  /** How far they travel in a unit of time, across and down. */
  wind?: readonly [number, number];
}

/**
 * Drawn around the origin, so that turning and scaling happen about the middle.
 */
const shapes = {
  petal: 'M0 -1C.7 -.7 .75 .35 0 1C-.75 .35 -.7 -.7 0 -1Z',
  leaf: 'M0 -1C.5 -.5 .5 .4 0 1C-.5 .4 -.5 -.5 0 -1Z',
  snow: 'M-.5 0A.5 .5 0 1 0 .5 0A.5 .5 0 1 0 -.5 0Z',
  spark: 'M-.3 0A.3 .3 0 1 0 .3 0A.3 .3 0 1 0 -.3 0Z',
};

/** Things that drift through the air: the nearest are large and blurred, the farthest small and sharp. */
export async function drifting(size: Size, flight: Flight): Promise<Picture> {
  const { width, height } = size;
  const { seed, count, colors, time = 0, wind = [0.1, 0.3] } = flight;
  const random = seeded(seed);
  const layers = ['', '', ''];
  // `%` keeps the sign, so -0.3 needs the second step to become 0.7; this lets wind blow either
  // way.
  const wrap = (value: number) => ((value % 1) + 1) % 1;
  // Each item draws equally many numbers whatever the time, so it keeps its own path from frame to
  // frame.
  for (let index = 0; index < count; index++) {
    // The cube favors distant items: a draw of 0.5 gives 0.125.
    const near = random() ** 3;
    const speed = 0.5 + near;
    // Places run from -0.1 to 1.1, so most items leave the picture before they return on the other
    // side.
    const x = wrap(random() + time * wind[0] * speed + 0.02 * Math.sin(time * 3 + index)) * 1.2 - 0.1;
    const y = wrap(random() + time * wind[1] * speed) * 1.2 - 0.1;
    const scale = flight.size * width * (0.12 + 0.88 * near);
    const turn = random() * 360 + time * 160 * (random() - 0.5);
    const flat = 0.35 + 0.65 * Math.abs(Math.sin(random() * 6 + time * 2));
    const fill = colors[Math.floor(random() * colors.length)];
    const layer = near > 0.4 ? 2 : near > 0.08 ? 1 : 0;
    layers[layer] +=
      `<path d="${shapes[flight.shape]}" fill="${fill}" transform="translate(${rounded(x * width)} ${rounded(y * height)}) rotate(${Math.round(turn)}) scale(${rounded(scale * flat)} ${rounded(scale)})"/>`;
  }
  const out = new Picture(width, height);
  // Far layers go first so that nearer ones cover them; empty ones are not rendered.
  for (const [index, content] of layers.entries()) {
    if (!content) continue;
    const layer = await Picture.fromSvg(content, size);
    out.over(index === 0 ? layer : blur(layer, flight.size * width * (index === 1 ? 0.05 : 0.2)));
  }
  return out;
}
