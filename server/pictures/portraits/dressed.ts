import { type Color, clamp, smooth } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { type HatName, hats } from '../../art/people/hats.ts';
import { type Cloth, type Drawn, type OutfitName, outfits } from '../../art/people/outfits.ts';
import type { Point } from '../base/faces.ts';
import { fromArt, toArt } from '../base/photo.ts';
import { laid, type People } from '../places/frame.ts';
import { type Cut, chestSvg, chin, darker, faceTall, hex, middle, sewn } from './clothes.ts';
import type { Head } from './head.ts';

type Colors = readonly [main: string, second?: string, accent?: string];

export interface Wear {
  outfit: OutfitName;
  colors: Colors;
  hat?: HatName;
  hatColors?: Colors;
  /** Width of the shoulders; 1 is broad. */
  build?: number;
}

/** Where the chin is, and how tall the face, in shares of the picture's height. */
export interface Pose {
  x: number;
  chin: number;
  face: number;
}

/** What hides a crown that no selfie shows. */
const hatsWith: Partial<Record<OutfitName, HatName>> = {
  suit: 'fedora',
  coat: 'fedora',
  shirt: 'fedora',
  kimono: 'fedora',
};

/** From which side the face is lit: -1 is the left, 1 the right. */
function litSide({ photo: { data, width }, face }: Head): number {
  const lightAt = (points: readonly number[]) =>
    points.reduce((sum, at) => {
      const [x, y] = face.points[at] as Point;
      return sum + (data[(Math.round(y) * width + Math.round(x)) * 3 + 1] ?? 0);
    }, 0);
  return lightAt([280, 425, 330]) > lightAt([50, 205, 101]) ? 1 : -1;
}

/** Somebody in new clothes: the head of a selfie on a drawn body. */
export async function dressed(
  head: Head,
  { outfit, colors, hat: own, hatColors = colors, build = 0.92 }: Wear,
  pose: Pose,
  size: Size,
): Promise<People> {
  const { face, neck, cut: side, photo } = head;
  const [top, low] = [face.points[10] as Point, face.points[152] as Point];
  const tall = pose.face * size.height;
  const scale = tall / Math.hypot(low[0] - top[0], low[1] - top[1]);
  const unit = tall / faceTall;
  const throat = ((neck.left + neck.right) / 2) * scale;
  // What is missing of a face lies beyond the picture's edge.
  const x = side === 0 ? pose.x * size.width : side < 0 ? throat : size.width - photo.width * scale + throat;
  const y = pose.chin * size.height;
  const spot = { scale, x: x - throat, y: y - low[1] * scale };
  const people = await laid({ photo: head.photo, mask: head.mask, faces: [face] }, size, spot);

  const skin = hex(head.skin.neck);
  const cut: Cut = { size, unit, side: litSide(head) };
  const cloth = ([main, second = main, accent = '#f2c14e']: Colors): Cloth => ({
    ...{ main, second, accent, skin },
    line: darker(main, 0.6),
  });
  const inBody = (inner: string) =>
    `<g transform="translate(${x} ${y}) scale(${unit}) translate(${-middle} ${-chin})">${inner}</g>`;
  const body = (inner = '') =>
    inBody(`<g transform="translate(${middle} 0) scale(${build} 1) translate(${-middle} 0)">${inner}</g>`);
  const drawn = (colours: Cloth): Drawn => outfits[outfit](colours);
  const half = (((neck.right - neck.left) / 2) * scale) / unit;
  const [back, chest, front] = await Promise.all([
    drawn(cloth(colors)).back ? sewn((colours) => body(drawn(colours).back), cloth(colors), cut) : undefined,
    Picture.fromSvg(inBody(chestSvg(head.skin, half)), size),
    sewn((colours) => body(drawn(colours).front), cloth(colors), cut),
  ]);
  const hat = head.isBare && (!own || own === 'band') ? (hatsWith[outfit] ?? 'beanie') : own;
  const worn = hat && hatOn(people, hat);
  const picture = new Picture(size.width, size.height);
  if (back) picture.over(back);
  picture.over(chest);
  picture.over(toArt(people.photo, worn ? worn.hair : people.mask)).over(front);
  if (worn) picture.over(await sewn(worn.draw, cloth(hatColors), { ...cut, unit: worn.unit }));
  const mask = picture.coverage();
  const ground = Picture.paint(size, (): Color => [0.4, 0.4, 0.4]);
  return { photo: await fromArt(ground.over(picture)), mask, faces: people.faces };
}

/** A hat as wide as the head, which it leans with; no hair stands out above it. */
function hatOn({ mask, faces: [face], photo: { width: w } }: People, hat: HatName) {
  const { points, roll, left, right } = face as People['faces'][number];
  const [across, down] = [
    [Math.cos(roll), Math.sin(roll)],
    [-Math.sin(roll), Math.cos(roll)],
  ] as const;
  const [top, one, other] = [points[10], points[105], points[334]] as [Point, Point, Point];
  const [bx, by] = [(one[0] + other[0]) / 2, (one[1] + other[1]) / 2];
  const isOpen = hat === 'band';
  // A band leaves room for glasses.
  const above = ((bx - top[0]) * down[0] + (by - top[1]) * down[1]) * (isOpen ? 1 : 0.5);
  const reach = Math.round(right - left);
  const inside = Array.from({ length: 2 * reach }, (_, step) => step - reach).filter((step) => {
    const x = Math.round(bx + across[0] * step);
    return x >= 0 && x < w && (mask[Math.round(by + across[1] * step) * w + x] as number) > 0.5;
  });
  const [from = -reach, to = reach] = [inside[0], inside.at(-1)];
  const [middle, wide] = [(from + to) / 2, to - from];
  const unit = wide / 530;
  const rim = [bx + across[0] * middle - down[0] * above, by + across[1] * middle - down[1] * above] as const;
  /** How far something is from the rim: to the side, and downwards. */
  const offAt = (at: number) => {
    const [x, y] = [(at % w) - rim[0], Math.floor(at / w) - rim[1]];
    return [Math.abs(x * across[0] + y * across[1]), x * down[0] + y * down[1]] as const;
  };
  let crown = 0;
  for (let at = 0; at < mask.length; at++) {
    if ((mask[at] as number) < 0.5) continue;
    const [aside, below] = offAt(at);
    if (aside < wide * 0.5) crown = Math.min(crown, below);
  }
  const high = isOpen ? 0.84 * unit : clamp(-crown / 240, 0.84 * unit, 1.3 * unit);
  const put = `translate(${rim.join(' ')}) rotate(${(roll * 180) / Math.PI}) scale(${unit} ${high}) translate(-482 -322)`;
  const shown = (at: number) => {
    const [aside, below] = offAt(at);
    return Math.max(smooth(-60 * unit, -30 * unit, below), smooth(wide * 0.62, wide * 0.7, aside));
  };
  return {
    unit,
    hair: isOpen ? mask : mask.map((value, at) => value && value * shown(at)),
    draw: (cloth: Cloth) => `<g transform="${put}">${hats[hat](cloth)}</g>`,
  };
}
