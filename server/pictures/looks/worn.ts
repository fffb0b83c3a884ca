import { defocus } from '../../art/kit/effects.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { seeded } from '../../art/kit/random.ts';
import type { Face } from '../base/faces.ts';
import type { Mask } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { handsOf } from '../places/hands.ts';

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

const glass = `
  <defs>
    <radialGradient id="glass"><stop offset=".74" stop-color="#bfe0ff" stop-opacity="0"/><stop offset=".94" stop-color="#bfe0ff" stop-opacity=".24"/><stop offset="1" stop-color="#eaf6ff" stop-opacity=".8"/></radialGradient>
    <linearGradient id="shine" x1="0" y1="0" x2="1" y2="1"><stop offset="0" stop-color="#fff" stop-opacity=".7"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></linearGradient>
  </defs>
  <circle r="113" fill="url(#glass)"/>
  <path d="M-89 -12C-86 -60 -56 -92 -16 -100C-48 -76 -68 -46 -72 -6C-74 7 -89 7 -89 -12Z" fill="url(#shine)"/>
  <path d="M78 46C70 68 56 84 38 93C59 73 69 59 73 43Z" fill="#bfe0ff" fill-opacity=".5"/>`;

/** How far a head with its hair and hat reaches from the middle of the face, above the shoulders. */
function reachOf({ left, right, top, bottom }: Face, { photo: { width }, mask }: People): number {
  const [x, y, tall] = [(left + right) / 2, (top + bottom) / 2, bottom - top];
  let most = 0;
  for (let turn = -0.05; turn <= 1.05; turn += 0.05) {
    const [across, up] = [Math.cos(turn * Math.PI), Math.sin(turn * Math.PI)];
    const isSeen = (far: number) => (mask[Math.round(y - up * far) * width + Math.round(x + across * far)] ?? 0) > 0.5;
    let far = tall * 0.4;
    while (far < tall * 2 && isSeen(far)) far += 2;
    most = Math.max(most, far);
  }
  return most;
}

const isIn = (mask: Mask, { width }: Size, x: number, y: number, radius: number) =>
  mask.some((value, at) => value > 0.5 && Math.hypot((at % width) - x, Math.floor(at / width) - y) < radius);

/** A glass helmet for everybody whose head fits into one, with beard and hair, and who has no hand there. */
export async function helmets(size: Size, people: People | undefined): Promise<Picture> {
  const drawn: string[] = [];
  const hands = people?.faces.length ? await handsOf(people) : new Float32Array(0);
  for (const face of people?.faces ?? []) {
    const [x, y, tall] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2, face.bottom - face.top];
    const radius = Math.max(tall * 1.08, reachOf(face, people as People) * 1.1);
    const isWide = radius > tall * 1.4 || radius > Math.min(size.width, size.height) * 0.52;
    // One that the picture's edge cuts would be an arc in the air.
    const isWhole = x > radius && x < size.width - radius && y > radius * 0.97;
    if (isWide || !isWhole || isIn(hands, size, x, y, radius)) continue;
    drawn.push(`<g transform="translate(${x} ${y}) scale(${radius / 113})">${glass}</g>`);
  }
  return Picture.fromSvg(drawn.join(''), size);
}
