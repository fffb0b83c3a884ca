import type { Face, Point } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import { drawnMask, type Mask, type Photo } from '../../base/photo.ts';
import { lightness } from '../../base/planes.ts';
import { type Cut, cutOut, type Place } from './cut.ts';
import { skinOf } from './face.ts';
import { asExpected, drawnSkin, featureAt } from './features.ts';
import { runIn } from './run-in.ts';

/** 0 is the eye on the picture's left. */
export type Side = 0 | 1;

/** An eye in a cut of its own. */
export interface Eye {
  cut: Cut;
  /** All that belongs to it, lashes too. */
  whole: Mask;
  /** Where skin is, as far as one can tell it by its colour. */
  skin: Mask;
  /** Hair lies over it. */
  isHidden: boolean;
  /** From corner to corner, and the middle between them. */
  long: number;
  middle: Place;
  /** Draws a mask; the eye lies level there. */
  draw(svg: string): Promise<Mask>;
}

const covered = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0);

/** From corner to corner. */
function longOf({ points }: Face, side: Side): number {
  const [a, b] = [rings.eyes[side][0], rings.eyes[side][8]].map((at) => points[at] as Point) as [Point, Point];
  return Math.hypot(a[0] - b[0], a[1] - b[1]);
}

/** Whether what was found goes on beyond where one looked, for more than some pixels. */
function touchesEdge(found: Mask, reach: Mask, width: number, most: number): boolean {
  let count = 0;
  for (let at = width; at < found.length; at++) if (found[at] && (reach[at - width] as number) <= 0.5) count++;
  return count > most;
}

/** Finds an eye. Drawn ones are larger than the mesh thinks, and lie higher: they are found by their colours. */
export async function findEye(photo: Photo, face: Face, side: Side, isDrawn: boolean): Promise<Eye> {
  const ring = rings.eyes[side].map((at) => face.points[at] as Point);
  const [a, b] = [ring[0] as Point, ring[8] as Point];
  const [own, other] = [longOf(face, side), longOf(face, side ? 0 : 1)];
  // The far eye of a drawn head hardly gets narrower.
  const wide = isDrawn ? Math.max(own, other * 0.9) : own;
  const centre: Place = [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2];
  const cut = await cutOut(photo, [centre[0], centre[1] - (isDrawn ? wide * 0.2 : 0)], wide * 3, 200, 420);
  const long = (cut.photo.width / cut.side) * wide;
  const middle = cut.inside(centre);
  const [x, y] = middle;
  const draw = (svg: string) =>
    drawnMask(`<g transform="rotate(${(face.roll * 180) / Math.PI} ${x} ${y})">${svg}</g>`, cut.photo);
  const area = (places: readonly Point[], edge = 0) => {
    const points = places.map((place) => cut.inside(place).slice(0, 2).join()).join(' ');
    return drawnMask(`<polygon points="${points}" stroke="#000" stroke-width="${edge}"/>`, cut.photo);
  };
  const around = ([across, up, down]: readonly [number, number, number]) => {
    const r = across * long;
    return draw(`<path d="M${x - r} ${y}a${r} ${up * long} 0 0 1 ${r * 2} 0a${r} ${down * long} 0 0 1 ${-r * 2} 0"/>`);
  };

  const lids = await area(ring, long * (isDrawn ? 0.02 : 0.13));
  const colour = skinOf(photo, face);
  if (!isDrawn) {
    const reach = await around([0.68, 0.36, 0.3]);
    // Brows would run into the lid, and so would deep shadows.
    const skin = await area(
      rings.brows[side].map((at) => face.points[at] as Point),
      long * 0.12,
    );
    const dark = lightness(colour, 0) * 0.5;
    for (const [at, brow] of skin.entries()) skin[at] = brow > 0.1 || lightness(cut.photo.data, at * 3) < dark ? 0 : 1;
    const isSkin = asExpected(cut.photo, runIn(cut.photo, reach, skin), 60);
    const whole = featureAt(lids, reach, isSkin, cut.photo.width);
    for (const [at, value] of lids.entries()) if (value > 0.5) whole[at] = 1;
    return { cut, whole, skin, isHidden: false, long, middle, draw };
  }
  const oval = await area(
    rings.oval.map((at) => face.points[at] as Point),
    long * 0.6,
  );
  const skin = drawnSkin(cut.photo, colour);
  // Brows and hair may touch the eye: a closer look leaves them out, if it doesn't leave out the eye as well.
  const looks = [];
  for (const up of [0.95, 0.7, 0.5]) {
    const reach = (await around([0.95, up, 0.5])).map((value, at) => value * (oval[at] as number));
    const whole = featureAt(lids, reach, skin, cut.photo.width);
    const isCut = touchesEdge(whole, reach, cut.photo.width, long * 0.12);
    looks.push({ whole, isCut, isHidden: covered(whole) > covered(reach) * 0.6 });
    if (!isCut) break;
  }
  const { whole, isHidden } = (looks.find(({ isCut }) => !isCut) ?? looks[1]) as (typeof looks)[0];
  return { cut, whole, isHidden, skin, long, middle, draw };
}
