import { clamp, smooth } from '../../art/kit/color.ts';
import { type Face, findFaces } from '../../pictures/base/faces.ts';
import { type Photo, resize } from '../../pictures/base/photo.ts';
import type { UserPhoto } from '../../pictures/user-photo.ts';
import { air } from './air.ts';
import { clipSize, type PhotoFilm } from './film.ts';
import { shineOver } from './light.ts';
import { type Bend, lay, sheetOf } from './sheet.ts';

/** Where a face is, and how large; without one, the middle of the photo. */
const spotOf = (face: Face | undefined, { width, height }: Photo) =>
  face
    ? {
        x: (face.left + face.right) / 2,
        y: (face.top + face.bottom) / 2,
        tall: face.bottom - face.top,
        roll: face.roll,
      }
    : { x: width / 2, y: height / 2, tall: height / 3, roll: 0 };
type Spot = ReturnType<typeof spotOf>;

/** Begins as one photo and ends as the other, whose faces take each other's place. */
export async function changing(first: UserPhoto, second: UserPhoto, seconds: number): Promise<PhotoFilm> {
  const size = clipSize(await first.at());
  const photos = await Promise.all(
    [first, second].map(async (photo) => resize(await photo.at(), size.width, size.height, 'cover')),
  );
  const spots: Spot[] = [];
  for (const photo of photos) spots.push(spotOf((await findFaces(photo))[0], photo));
  const sheets = photos.map((photo) => sheetOf(photo));
  const [from, to] = spots as [Spot, Spot];
  const between = (share: number): Spot => {
    const at = (key: keyof Spot) => from[key] + (to[key] - from[key]) * share;
    return { x: at('x'), y: at('y'), tall: at('tall'), roll: at('roll') };
  };
  /** What lies beyond a photo is its mirror image. */
  const within = (value: number, side: number) => {
    const last = side - 1.01;
    const folded = Math.abs(value) % (2 * last);
    return Math.min(folded, 2 * last - folded);
  };
  /** Brings a photo's face to another spot, as far as the photo still fills the frame: a mirrored face would be a ghost. */
  const brought = (own: Spot, spot: Spot): Bend => {
    const [scale, turn] = [Math.min(1.05, own.tall / spot.tall), own.roll - spot.roll];
    const [cos, sin] = [Math.cos(turn) * scale, Math.sin(turn) * scale];
    const spare = 0.06;
    const filling = (from: number, to: number, side: number) =>
      clamp(from, to * scale - spare * side, side * (1 + spare) - (side - to) * scale);
    const [x0, y0] = [filling(own.x, spot.x, size.width), filling(own.y, spot.y, size.height)];
    return (x, y) => {
      const [dx, dy] = [x - spot.x, y - spot.y];
      const [u, v] = [x0 + dx * cos - dy * sin, y0 + dx * sin + dy * cos];
      return [within(u, size.width), within(v, size.height)];
    };
  };
  const glitter = await air('motes', size);
  return {
    size,
    draw(at, into) {
      const share = smooth(0.22 * seconds, 0.78 * seconds, at);
      const spot = between(share);
      if (share < 1) lay(sheets[0] as (typeof sheets)[0], brought(from, spot), size, into);
      const solid = Math.round(256 * smooth(0.2, 0.8, share));
      if (solid > 0) lay(sheets[1] as (typeof sheets)[0], brought(to, spot), size, into, solid);
      const glow = Math.sin(Math.PI * share);
      if (glow > 0.01)
        shineOver({ place: 1.4 * share - 0.2, wide: 0.25, strength: 0.9 * glow, tint: [1, 0.85, 0.62] }, size, into);
      glitter(at, into);
    },
  };
}
