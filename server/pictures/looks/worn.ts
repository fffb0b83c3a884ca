import { blurPlane } from '../../art/kit/blur.ts';
import { scale } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { seeded } from '../../art/kit/random.ts';
import type { Face } from '../base/faces.ts';
import type { People } from '../places/frame.ts';

/** How far a head with its hair reaches to one side of the face's middle, seen at the forehead. */
function reach({ left, right, top, bottom, roll }: Face, { photo: { width }, mask }: People, side: 1 | -1): number {
  const wide = right - left;
  const [dx, dy] = [Math.cos(roll) * side, Math.sin(roll) * side];
  const [x, y] = [(left + right) / 2 + Math.sin(roll) * wide * 0.5, top + (bottom - top) * 0.08];
  let far = wide * 0.3;
  while (far < wide && (mask[Math.round(y + dy * far) * width + Math.round(x + dx * far)] ?? 0) > 0.5) far += 2;
  return far;
}

/** Puts a drawing on a head, hair included: its middle is that of the face, and the head is 128 wide at the forehead. */
function on(face: Face, people: People, drawing: string): string {
  const { left, right, top, bottom, roll } = face;
  const [before, behind] = [reach(face, people, -1), reach(face, people, 1)];
  const wide = Math.max(before + behind, (bottom - top) * 0.85);
  const shift = (behind - before) / 2;
  const place = `translate(${(left + right) / 2} ${(top + bottom) / 2}) rotate(${(roll * 180) / Math.PI}) translate(${shift} 0)`;
  return `<g transform="${place} scale(${wide / 128} ${(bottom - top) / 125})">${drawing}</g>`;
}

const onAll = (size: Size, people: People | undefined, drawing: (at: number) => string) =>
  Picture.fromSvg((people?.faces ?? []).map((face, at) => on(face, people as People, drawing(at))).join(''), size);

const petalColours = ['#ffffff', '#f7c64a', '#ef7f9a', '#8fa8ee', '#f2955a'];
const leafColours = ['#5f8f4e', '#7faa5c', '#3f6f4a'];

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
      continue;
    }
    const fill = petalColours[Math.floor(random() * petalColours.length)];
    for (let petal = 0; petal < 7; petal++) {
      const turned = `rotate(${(petal * 360) / 7 + at * 9} ${x} ${y})`;
      out += `<ellipse cx="${x}" cy="${y - r * 0.72}" rx="${r * 0.36}" ry="${r * 0.68}" transform="${turned}" fill="${fill}" stroke="#00000038" stroke-width=".5"/>`;
    }
    out += `<circle cx="${x}" cy="${y}" r="${r * 0.34}" fill="#e2a21f"/>`;
  }
  return out;
}

/** A crown of flowers for everybody, with its shadow on the hair. */
export async function wreaths(size: Size, people: People | undefined, seed: number): Promise<Picture> {
  const { width, height } = size;
  const crown = await onAll(size, people, (at) => wreath(seed + at));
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
  <ellipse cy="-12" rx="112" ry="114" fill="url(#glass)"/>
  <path d="M-89 -24C-86 -72 -56 -104 -16 -112C-48 -88 -68 -58 -72 -18C-74 -5 -89 -5 -89 -24Z" fill="url(#shine)"/>
  <path d="M78 34C70 56 56 72 38 81C59 61 69 47 73 31Z" fill="#bfe0ff" fill-opacity=".5"/>`;

/** A glass helmet for everybody. */
export const helmets = (size: Size, people: People | undefined): Promise<Picture> => onAll(size, people, () => glass);
