import { type Color, smooth } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { type Cloth, type Drawn, type OutfitName, outfits } from '../../art/people/outfits.ts';
import type { Face, Point } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, fromArt, type Mask, toArt } from '../base/photo.ts';
import { grow, soften } from '../base/planes.ts';
import { begin, cutSides, laid, type People, type Spot } from '../places/frame.ts';
import { type Cut, chestSvg, chin, darker, faceTall, hex, middle, sewn } from './clothes.ts';
import type { Head } from './head.ts';

type Colors = readonly [main: string, second?: string, accent?: string];

export interface Wear {
  outfit: OutfitName;
  colors: Colors;
  /** Width of the shoulders; 1 is broad. */
  build?: number;
}

/** Where the chin is, and how tall the face at least, in shares of the picture's height. */
export interface Pose {
  chin: number;
  face: number;
}

/** How far the drawn bodies are raised: their necks are long. */
const raised = 40;

/** From which side the face is lit: -1 is the left, 1 the right. */
function litSide({ photo: { data, width }, face }: Head): number {
  const lightAt = (points: readonly number[]) =>
    points.reduce((sum, at) => {
      const [x, y] = face.points[at] as Point;
      return sum + (data[(Math.round(y) * width + Math.round(x)) * 3 + 1] ?? 0);
    }, 0);
  return lightAt([280, 425, 330]) > lightAt([50, 205, 101]) ? 1 : -1;
}

/**
 * Where the head lies in the picture. Where the selfie has cut it off the picture ends too, and it is taken from so near that
 * the face stays in the middle: hair or hats drawn above a cut look pasted.
 */
function spotOf({ face, mask, photo }: Head, pose: Pose, { width, height }: Size): Spot {
  const cut = cutSides(mask, photo);
  const [top, low] = [face.points[10] as Point, face.points[152] as Point];
  const centre = (face.left + face.right) / 2;
  let scale = (pose.face * height) / Math.hypot(low[0] - top[0], low[1] - top[1]);
  if (cut.top) scale = Math.max(scale, (pose.chin * height) / low[1]);
  const most = scale * 1.3;
  if (cut.left) scale = Math.max(scale, width / 2 / centre);
  if (cut.right) scale = Math.max(scale, width / 2 / (photo.width - centre));
  scale = Math.min(scale, most);
  return {
    scale,
    x: begin(width / 2 - centre * scale, width - photo.width * scale, cut.left, cut.right),
    y: begin(pose.chin * height - low[1] * scale, height - photo.height * scale, cut.top, false),
  };
}

/** The shadow that a head throws on neck and clothes: it hides where one ends and the other begins. */
function shadeBelow(mask: Mask, { width, height }: Size, tall: number): Mask {
  const down = Math.round(tall * 0.16) * width;
  return soften(
    mask.map((_, at) => mask[at - down] ?? 1),
    width,
    height,
    tall * 0.1,
  );
}

/** What of clothes isn't a thin point: drawn collars end in some, which would stand in the air beside a real neck. */
const withoutTips = (mask: Mask, { width, height }: Size, size: number): Mask =>
  grow(grow(mask, width, height, -size), width, height, 1.7 * size);

function outOfFocus({ width, height, data }: Picture, radius: number) {
  for (let part = 0; part < 4; part++) {
    const plane = new Float32Array(width * height).map((_, at) => data[at * 4 + part] as number);
    for (const [at, value] of soften(plane, width, height, radius).entries()) data[at * 4 + part] = value;
  }
}

/** Somebody in new clothes: the head of a selfie on a drawn body. */
export async function dressed(
  head: Head,
  { outfit, colors, build = 0.74 }: Wear,
  pose: Pose,
  size: Size,
): Promise<People> {
  const { face, neck, photo } = head;
  const spot = spotOf(head, pose, size);
  const people = await laid({ photo, mask: head.mask, faces: [face] }, size, spot);
  const { points } = people.faces[0] as Face;
  const [top, low] = [points[10] as Point, points[152] as Point];
  const tall = Math.hypot(low[0] - top[0], low[1] - top[1]);
  const unit = tall / faceTall;
  const x = ((neck.left + neck.right) / 2) * spot.scale + spot.x;

  const jaw = head.jaw.map(hex) as [string, string];
  const cut: Cut = { size, unit, side: litSide(head) };
  const [main, second = main, accent = '#f2c14e'] = colors;
  const cloth: Cloth = { main, second, accent, skin: jaw[0], line: darker(main, 0.6) };
  const inBody = (inner: string) =>
    `<g transform="translate(${x} ${low[1]}) scale(${unit}) translate(${-middle} ${-chin})">${inner}</g>`;
  const body = (inner = '') =>
    inBody(`<g transform="translate(${middle} ${-raised}) scale(${build} 1) translate(${-middle} 0)">${inner}</g>`);
  const drawn = (colours: Cloth): Drawn => outfits[outfit](colours);
  const half = (((neck.right - neck.left) / 2) * spot.scale) / unit;
  const [back, chest, front] = await Promise.all([
    drawn(cloth).back ? sewn((colours) => body(drawn(colours).back), cloth, cut) : undefined,
    Picture.fromSvg(inBody(chestSvg(jaw, half)), size),
    sewn((colours) => body(drawn(colours).front), cloth, cut),
  ]);
  front.mask(withoutTips(front.coverage(), size, 12 * unit));
  // As a lens shows what lies behind a face, which leaves less of the drawing.
  for (const part of [back, chest, front]) if (part) outOfFocus(part, tall * 0.006);
  const shade = shadeBelow(people.mask, size, tall);
  const inShade = (picture: Picture, most: number) =>
    picture.map((colour, px, py) => {
      const dark = most * (shade[py * size.width + px] as number);
      // Skin stays warm in the shade.
      return [colour[0] * (1 - 0.85 * dark), colour[1] * (1 - dark), colour[2] * (1 - dark)];
    });
  const oval = await drawnMask(`<polygon points="${polygon(people.faces[0] as Face, rings.oval)}"/>`, size);
  // No collar hides a chin, or the hair beside it.
  const inFront = soften(oval, size.width, size.height, tall * 0.02).map((value, at) => {
    const above = smooth(low[1] + tall * 0.12, low[1] - tall * 0.08, at / size.width);
    return Math.max(value, above) * (people.mask[at] as number);
  });
  const picture = new Picture(size.width, size.height);
  if (back) picture.over(inShade(back, 0.4));
  picture.over(inShade(chest, 0.7)).over(toArt(people.photo, people.mask)).over(inShade(front, 0.6));
  picture.over(toArt(people.photo, inFront));
  const mask = picture.coverage();
  const ground = Picture.paint(size, (): Color => [0.4, 0.4, 0.4]);
  return { photo: await fromArt(ground.over(picture)), mask, faces: people.faces };
}
