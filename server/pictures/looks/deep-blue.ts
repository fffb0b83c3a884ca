import { blur } from '../../art/kit/blur.ts';
import { mix, scale, smooth } from '../../art/kit/color.ts';
import { colorAt } from '../../art/kit/effects.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { seeded } from '../../art/kit/random.ts';
import { water } from '../../art/scenes/deep.ts';
import { at, awayTo } from '../places/in-place.ts';
import type { Layer, Scene } from '../places/set-before.ts';

const corals = ['#c8506a', '#d88a48', '#7a58b0', '#c8b060', '#b04050', '#4a9a8a'];

/** Corals along the ground, and weeds that rise at the sides. */
function reef(seed: number): string {
  const random = seeded(seed);
  let out = '';
  for (let weed = 0; weed < 16; weed++) {
    const x = weed % 2 ? 150 * random() ** 1.6 : 640 - 150 * random() ** 1.6;
    const tall = 300 + 330 * random();
    const bend = (random() - 0.5) * 90;
    const way = `M${x} 980C${x + bend} ${980 - tall * 0.35} ${x - bend} ${980 - tall * 0.65} ${x + bend * 0.4} ${980 - tall}`;
    out += `<path d="${way}" stroke="${weed % 3 ? '#2f7a5a' : '#5a8a3a'}" stroke-width="${9 + 9 * random()}" stroke-linecap="round" fill="none"/>`;
  }
  for (let plant = 0; plant < 90; plant++) {
    const x = random() * 680 - 20;
    const high = 970 - random() * (30 + 190 * Math.abs(x / 320 - 1) ** 1.5);
    const r = 10 + 26 * random();
    out += `<ellipse cx="${x}" cy="${high}" rx="${r}" ry="${r * (0.6 + 0.7 * random())}" fill="${corals[Math.floor(random() * corals.length)]}"/>`;
  }
  return out;
}

/** A shoal far behind, small enough to be seen as one: large fish out of focus were orange spots. */
function shoal(seed: number): string {
  const random = seeded(seed + 20);
  const way = seed % 2 ? 1 : -1;
  const [fromX, fromY] = [seed % 2 ? 150 : 490, 170 + 130 * random()];
  return Array.from({ length: 34 }, () => {
    const off = (random() + random() + random()) / 1.5 - 1;
    const [x, y] = [fromX + off * 260, fromY + (random() - 0.5) * 150 * (1 - off * off) - way * off * 60];
    const long = 11 + 6 * random();
    return `<g transform="translate(${x} ${y}) rotate(${(random() - 0.5) * 16 - 12}) scale(${way * long} ${long})"><path d="M1 0C.5 -.42 -.3 -.4 -.85 -.06L-1.4 -.42L-1.22 0L-1.4 .42L-.85 .06C-.3 .4 .5 .42 1 0Z" fill="#0d4a78"/><path d="M.9 .04C.4 .3 -.3 .3 -.8 .05Z" fill="#9fe0ee"/></g>`;
  }).join('');
}

/** What is farther away has more of the water's colour. */
async function sea(size: Size, seed: number, depth: number): Promise<Picture> {
  const { width, height } = size;
  const open = Picture.paint(size, (x, y) => {
    const seen = water(x / width, (y / height) * 0.8 + depth, seed * 3, height / width);
    // Shafts of light are soft, since the surface is far above.
    return scale(seen, 1 / (1 + 0.27 * (seen[1] + seen[2])));
  });
  const things = await Picture.fromSvg(reef(seed), size, '0 0 640 960');
  return open.copy().over(things.map((own, x, y) => mix(scale(own, 0.7), colorAt(open, x, y), 0.45)));
}

const fish = (seed: number): Layer => ({
  draw: async (size) => blur(await Picture.fromSvg(shoal(seed), size, '0 0 640 960'), size.width * 0.0015),
});

/** Bubbles rise beside people: on them they would be spots. */
const bubbles = (seed: number): Layer => ({
  async draw(size, people) {
    const random = seeded(seed);
    const drawn = Array.from({ length: 30 }, (_, bubble) => {
      const column = [70, 560, 600][bubble % 3] as number;
      const [x, y, r] = [column + (random() - 0.5) * 110, random() * 900, 2 + random() ** 2 * 12];
      return `<circle cx="${x}" cy="${y}" r="${r}" fill="#bff4ff" fill-opacity=".16" stroke="#e6fdff" stroke-opacity=".6" stroke-width="${0.5 + r / 9}"/><circle cx="${x - r * 0.35}" cy="${y - r * 0.35}" r="${r * 0.22}" fill="#fff"/>`;
    });
    const soft = blur(await Picture.fromSvg(drawn.join(''), size, '0 0 640 960'), size.width * 0.003);
    return people ? soft.mask(people.mask.map((cover) => 1 - cover)) : soft;
  },
});

/** Water lies before people too, more of it farther down. Faces stay clear. */
const haze: Layer = {
  isEverywhere: true,
  async draw(size, people) {
    const chin = Math.max(0.4 * size.height, ...(people?.faces.map(({ bottom }) => bottom) ?? []));
    const cover = new Float32Array(size.width * size.height);
    for (let at = 0; at < cover.length; at++)
      cover[at] = 0.04 + 0.42 * smooth(chin * 0.95, size.height * 1.1, Math.floor(at / size.width));
    return Picture.paint(size, () => [0.015, 0.17, 0.32]).mask(cover);
  },
};

export const deepBlue = awayTo((turn) => {
  const seed = turn.turn + 4 * turn.round;
  /** From the bright lagoon down to where it gets dark. */
  const depth = at(turn, [0.13, 0.17, 0.3, 0.22]);
  const light: Scene['light'] = {
    key: [0.72, 1, 1.02],
    from: [0.1, -0.9, 0.4],
    around: [0.22, 0.42, 0.56],
    rim: [0.5, 1.1, 1.2],
    level: 0.92,
  };
  return {
    name: `reef-4-${seed}`,
    paint: (size) => sea(size, seed, depth),
    soft: 0.012,
    light,
    behind: [fish(seed)],
    front: [haze, bubbles(3 + seed)],
    finish: { bloom: 0.5, exposure: 1.1, saturation: 1.1 },
  };
});
