import { Picture, type Size } from '../../art/kit/picture.ts';
import type { People } from './frame.ts';
import { horizonOf } from './views.ts';

interface Room {
  /** The middle of the room, and how far down it's open, in pixels. */
  x: number;
  open: number;
}

/**
 * Where most of the ground is seen behind people, on one side of all their faces: -1 is the left. `half` is how wide it is, in
 * widths. It's open from the horizon down to the first arm.
 */
export function roomBeside({ width, height }: Size, people: People, side: -1 | 1, half: number): Room {
  const { mask, faces } = people;
  const horizon = Math.round(horizonOf(people) * height);
  let best: Room = { x: width * (0.5 + side * 0.4), open: 0 };
  for (const off of [0.42, 0.39, 0.36, 0.32, 0.28, 0.24]) {
    const x = Math.round(width * (0.5 + side * off));
    if (faces.some(({ left, right }) => side * ((left + right) / 2 - x) > -half * width)) continue;
    let open = height;
    for (let u = Math.max(0, Math.round(x - half * width)); u < Math.min(width, x + half * width); u += 4) {
      let row = horizon;
      while (row < open && (mask[row * width + u] as number) < 0.5) row += 2;
      open = Math.min(open, row);
    }
    if (open > best.open * 1.05) best = { x, open };
  }
  return best;
}

/** Where the middle of something's foot is, and how tall it is, in pixels. */
export interface Stand {
  x: number;
  foot: number;
  tall: number;
}

/** What falls through the air, with little of it before people and none before heads: white dots and lines would be spots. */
export function hardlyOn(people: People | undefined, picture: Picture): Picture {
  if (!people) return picture;
  const { faces, mask, photo } = people;
  // Who turns away has a head too, but nobody knows where it ends.
  const chin = faces.length ? Math.max(...faces.map(({ bottom }) => bottom)) * photo.width : mask.length;
  return picture.mask(mask.map((cover, at) => 1 - (at < chin ? 1 : 0.85) * cover));
}

/**
 * Something that is painted small, since it's out of focus, at its place in an empty picture. `own` says where it stands in its own
 * one.
 */
export function stood(size: Size, thing: Picture, { x, foot, tall }: Stand, own: Omit<Stand, 'x'>): Picture {
  const out = new Picture(size.width, size.height);
  const step = own.tall / tall;
  const [left, top] = [x - thing.width / 2 / step, foot - own.foot / step];
  const [right, bottom] = [left + thing.width / step, top + thing.height / step];
  for (let v = Math.max(0, Math.ceil(top)); v < Math.min(size.height, bottom); v++) {
    const row = Math.min(thing.height - 1.001, (v - top) * step);
    const down = row - Math.floor(row);
    for (let u = Math.max(0, Math.ceil(left)); u < Math.min(size.width, right); u++) {
      const column = Math.min(thing.width - 1.001, (u - left) * step);
      const across = column - Math.floor(column);
      const from = (Math.floor(row) * thing.width + Math.floor(column)) * 4;
      const below = from + thing.width * 4;
      const to = (v * size.width + u) * 4;
      for (let part = 0; part < 4; part++) {
        const upper =
          (thing.data[from + part] as number) * (1 - across) + (thing.data[from + 4 + part] as number) * across;
        const lower =
          (thing.data[below + part] as number) * (1 - across) + (thing.data[below + 4 + part] as number) * across;
        out.data[to + part] = upper * (1 - down) + lower * down;
      }
    }
  }
  return out;
}
