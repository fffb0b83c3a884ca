import { defocus } from '../../art/kit/effects.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { seeded } from '../../art/kit/random.ts';

const petalColours = ['#ffffff', '#f7c64a', '#ef7f9a', '#8fa8ee', '#f2955a'];
const leafColours = ['#5f8f4e', '#7faa5c', '#3f6f4a'];

function flower(x: number, y: number, r: number, turn: number, random: () => number): string {
  const fill = petalColours[Math.floor(random() * petalColours.length)];
  let out = '';
  for (let petal = 0; petal < 7; petal++) {
    const turned = `rotate(${(petal * 360) / 7 + turn} ${x} ${y})`;
    out += `<ellipse cx="${x}" cy="${y - r * 0.72}" rx="${r * 0.36}" ry="${r * 0.68}" transform="${turned}" fill="${fill}" stroke="#00000038" stroke-width=".5"/>`;
  }
  return `${out}<circle cx="${x}" cy="${y}" r="${r * 0.34}" fill="#e2a21f"/>`;
}

/** Flowers and stalks along the lower edge, so near to the lens that they are soft. */
export async function flowerBed(size: Size, seed: number, tall = 0.15): Promise<Picture> {
  const random = seeded(seed);
  let out = '';
  for (let at = 0; at < 46; at++) {
    const [x, y] = [random() * 680 - 20, 960 * (1 - tall * random() ** 1.5)];
    const stalk = `M${x} ${y}Q${x + 10} ${y + 90} ${x + 30 * (random() - 0.5)} 1000`;
    out += `<path d="${stalk}" stroke="${leafColours[at % 3]}" stroke-width="4" fill="none"/>${flower(x, y, 13 + 17 * random(), at * 9, random)}`;
  }
  return defocus(await Picture.fromSvg(out, size, '0 0 640 960'), size.width * 0.005);
}
