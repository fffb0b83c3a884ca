import { blurPlane } from '../../art/kit/blur.ts';
import { scale } from '../../art/kit/color.ts';
import { defocus } from '../../art/kit/effects.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { seeded } from '../../art/kit/random.ts';
import type { Face } from '../base/faces.ts';
import type { People } from '../places/frame.ts';

/** A head with its hair, upright, around the middle of its face. */
interface Head {
  left: number;
  right: number;
  crown: number;
  chin: number;
}

function headOf({ left, right, top, bottom, roll }: Face, { photo: { width }, mask }: People): Head {
  const tall = bottom - top;
  const wide = Math.max(right - left, tall * 0.8);
  const [cos, sin] = [Math.cos(roll), Math.sin(roll)];
  /** How far somebody is seen in a direction, from a place up the forehead. */
  const reach = (dx: number, dy: number, least: number, most: number) => {
    const [x, y] = [(left + right) / 2 + sin * tall * 0.4, (top + bottom) / 2 - cos * tall * 0.4];
    const isSeen = (far: number) => {
      const at = Math.round(y + far * (dx * sin + dy * cos)) * width + Math.round(x + far * (dx * cos - dy * sin));
      return (mask[at] ?? 0) > 0.5;
    };
    let far = least;
    while (far < most && isSeen(far)) far += 2;
    return far;
  };
  return {
    left: reach(-1, 0, wide * 0.4, wide * 0.9),
    right: reach(1, 0, wide * 0.4, wide * 0.9),
    crown: tall * 0.4 + reach(0, -1, tall * 0.2, tall * 0.6),
    chin: tall * 0.5,
  };
}

type Drawing = (head: Head, at: number) => string;

/** Draws something on every head; the middle of the face is at 0, 0. */
function onHeads(size: Size, people: People | undefined, draw: Drawing): Promise<Picture> {
  const drawn = people?.faces.map((face, at) => {
    const middle = `translate(${(face.left + face.right) / 2} ${(face.top + face.bottom) / 2})`;
    return `<g transform="${middle} rotate(${(face.roll * 180) / Math.PI})">${draw(headOf(face, people), at)}</g>`;
  });
  return Picture.fromSvg((drawn ?? []).join(''), size);
}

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

function wreath(seed: number): string {
  const random = seeded(seed);
  let out = '';
  for (let at = 0; at < 54; at++) {
    const turn = Math.PI * (1.03 + 0.94 * (at / 53));
    const [x, y] = [Math.cos(turn) * 64, -44 + Math.sin(turn) * 36 + (random() - 0.5) * 9];
    const r = 4.6 + random() * 6;
    if (at % 3 === 0) {
      const place = `translate(${x} ${y}) rotate(${random() * 360}) scale(.24)`;
      out += `<path d="M0 0C26 -18 30 -60 0 -92C-30 -60 -26 -18 0 0Z" transform="${place}" fill="${leafColours[at % 2]}"/>`;
    } else out += flower(x, y, r, at * 9, random);
  }
  return out;
}

/** Flowers and stalks along the lower edge, so near to the lens that they are soft. */
export async function flowerBed(size: Size, seed: number): Promise<Picture> {
  const random = seeded(seed);
  let out = '';
  for (let at = 0; at < 46; at++) {
    const [x, y] = [random() * 680 - 20, 960 - 150 * random() ** 1.5];
    const stalk = `M${x} ${y}Q${x + 10} ${y + 90} ${x + 30 * (random() - 0.5)} 1000`;
    out += `<path d="${stalk}" stroke="${leafColours[at % 3]}" stroke-width="4" fill="none"/>${flower(x, y, 13 + 17 * random(), at * 9, random)}`;
  }
  return defocus(await Picture.fromSvg(out, size, '0 0 640 960'), size.width * 0.005);
}

/** A crown of flowers for everybody, with its shadow on the hair. */
export async function wreaths(size: Size, people: People | undefined, seed: number): Promise<Picture> {
  const { width, height } = size;
  const crown = await onHeads(size, people, ({ left, right, chin }, at) => {
    const wide = Math.max(left + right, chin * 1.7);
    return `<g transform="translate(${(right - left) / 2} 0) scale(${wide / 150} ${chin / 62})">${wreath(seed + at)}</g>`;
  });
  const shadow = blurPlane(crown.coverage(), width, height, width * 0.008);
  const out = new Picture(width, height);
  const down = Math.round(height * 0.008) * width;
  for (let at = down; at < shadow.length; at++) out.data[at * 4 + 3] = 0.55 * (shadow[at - down] as number);
  return out.over(crown.map((at) => scale(at, 0.72)));
}

const glass = `
  <defs>
    <radialGradient id="glass"><stop offset=".74" stop-color="#bfe0ff" stop-opacity="0"/><stop offset=".94" stop-color="#bfe0ff" stop-opacity=".24"/><stop offset="1" stop-color="#eaf6ff" stop-opacity=".8"/></radialGradient>
    <linearGradient id="shine" x1="0" y1="0" x2="1" y2="1"><stop offset="0" stop-color="#fff" stop-opacity=".7"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></linearGradient>
  </defs>
  <circle r="113" fill="url(#glass)"/>
  <path d="M-89 -12C-86 -60 -56 -92 -16 -100C-48 -76 -68 -46 -72 -6C-74 7 -89 7 -89 -12Z" fill="url(#shine)"/>
  <path d="M78 46C70 68 56 84 38 93C59 73 69 59 73 43Z" fill="#bfe0ff" fill-opacity=".5"/>`;

/** A glass helmet for everybody. */
export const helmets = (size: Size, people: People | undefined): Promise<Picture> =>
  onHeads(size, people, ({ left, right, crown, chin }) => {
    const scale = Math.max(left + right, crown + chin) / 168;
    return `<g transform="translate(${(right - left) / 2} ${(chin - crown) / 2}) scale(${scale})">${glass}</g>`;
  });
