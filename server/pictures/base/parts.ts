import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face, Point } from './faces.ts';
import { polygon, rings } from './mesh.ts';
import { drawnMask, type Mask, type Photo, resize, resizeMask } from './photo.ts';
import { followEdges } from './planes.ts';
import { apart, type Seen, seen, typical } from './seen.ts';

/** What people consist of; together they are the people's outline. */
export interface Parts {
  hair: Mask;
  skin: Mask;
  clothes: Mask;
}

const longest = 320;
const least = (colour: Seen, models: readonly Seen[], light?: number) =>
  models.reduce((found, model) => Math.min(found, apart(colour, model, light)), 0.5);

/** What hangs together with the seeds, through whatever is in the mask. */
function joined(inside: Uint8Array, seeds: Uint8Array, w: number): Uint8Array {
  const found = new Uint8Array(inside.length);
  const open = [...inside.keys()].filter((at) => inside[at] && seeds[at]);
  for (const at of open) found[at] = 1;
  for (let next = 0; next < open.length; next++) {
    const at = open[next] as number;
    for (const to of [at % w ? at - 1 : at, (at + 1) % w ? at + 1 : at, at - w, at + w]) {
      if (!inside[to] || found[to]) continue;
      found[to] = 1;
      open.push(to);
    }
  }
  return found;
}

/** Tells hair, skin and clothes apart: by their colours, and by where they are seen from the faces. */
export async function partsOf(photo: Photo, people: Mask, faces: readonly Face[]): Promise<Parts> {
  // Who has no face is a thing.
  if (!faces.length)
    return { hair: new Float32Array(people.length), skin: new Float32Array(people.length), clothes: people };
  const scale = Math.min(1, longest / Math.max(photo.width, photo.height));
  const [w, h] = [Math.round(photo.width * scale), Math.round(photo.height * scale)];
  const [small, person] = [await resize(photo, w, h), await resizeMask(people, photo, w, h)];
  const colours = Array.from({ length: w * h }, (_, at) => seen(small.data, at * 3));
  const near = faces.map((face): Face => {
    const [left, right, top, bottom] = [face.left, face.right, face.top, face.bottom].map((value) => value * scale) as [
      number,
      number,
      number,
      number,
    ];
    return {
      ...face,
      left,
      right,
      top,
      bottom,
      points: face.points.map(([x, y, z]): Point => [x * scale, y * scale, z]),
    };
  });
  const ovals = near.map((face) => `<polygon points="${polygon(face, rings.oval)}"/>`).join('');
  const oval = await drawnMask(ovals, small);

  const colourAt = (face: Face, point: number) => {
    const [x, y] = face.points[point] as Point;
    return colours[clamp(Math.round(y), 0, h - 1) * w + clamp(Math.round(x), 0, w - 1)] as Seen;
  };
  // Hair may hang over a cheek: what is unlike the nose isn't skin.
  const skins = near.flatMap((face) => {
    const nose = colourAt(face, 5);
    return typical(
      [50, 280, 205, 425, 101, 330, 4, 195, 5]
        .map((point) => colourAt(face, point))
        .filter((one) => apart(one, nose) < 0.17),
      3,
    );
  });

  // Where a pixel is, in heights of the face that is nearest: aside from its middle, and below its chin.
  const [aside, below, whose] = [new Float32Array(w * h), new Float32Array(w * h), new Uint8Array(w * h)];
  for (let at = 0; at < w * h; at++) {
    let best = Number.POSITIVE_INFINITY;
    for (const [index, { left, right, top, bottom }] of near.entries()) {
      const tall = bottom - top;
      const [x, y] = [((at % w) - (left + right) / 2) / tall, (Math.floor(at / w) - bottom) / tall];
      const far = Math.hypot(x, y < 0 ? y + 0.5 : y * 0.4);
      if (far < best) [best, whose[at], aside[at], below[at]] = [far, index, Math.abs(x), y];
    }
  }

  const over = Uint8Array.from(person, (value, at) => {
    const [x, y] = [aside[at] as number, below[at] as number];
    return value > 0.85 &&
      (oval[at] as number) < 0.5 &&
      y < -0.75 &&
      x < 0.55 &&
      least(colours[at] as Seen, skins) > 0.07
      ? 1
      : 0;
  });
  const hairs = typical(
    colours.filter((_, at) => over[at]),
    4,
  );
  // Who wears the colour of skin is still dressed, whatever those beside wear.
  const worn = near.flatMap((_, index) => {
    const trunk = colours.filter(
      (_colour, at) =>
        whose[at] === index &&
        (person[at] as number) > 0.85 &&
        (below[at] as number) > 0.6 &&
        (aside[at] as number) < 0.9,
    );
    const unlike = trunk.filter((colour) => least(colour, skins, 0.3) > 0.08);
    return typical(unlike.length > trunk.length * 0.35 ? unlike : trunk, near.length > 2 ? 4 : 7);
  });

  const off = [hairs, skins, worn].map((models, kind) =>
    Float32Array.from(colours, (colour, at) => {
      const [x, y] = [aside[at] as number, below[at] as number];
      const own = least(colour, models, kind === 1 && y > 0 ? 0.3 : undefined);
      if (kind === 0)
        return (
          own +
          0.3 * smooth(0.2, 1.6, y) +
          0.3 * smooth(0.75, 1.2, x) +
          0.3 * smooth(-0.1, 0.2, y) * smooth(0.7, 0.95, x) +
          0.4 * (oval[at] as number) * smooth(-0.8, -0.55, y)
        );
      if (kind === 1)
        return (
          own +
          0.16 * smooth(0.4, 0.9, y) * smooth(1, 0.8, x) +
          0.16 * smooth(-0.95, -1.1, y) -
          0.3 * (oval[at] as number) * smooth(-0.95, -0.7, y)
        );
      return own + 0.5 * smooth(0.12, -0.1, y) * smooth(1.1, 0.75, x);
    }),
  ) as [Mask, Mask, Mask];
  // Costs that follow the photo's edges: each area decides as one.
  const [hairOff, skinOff, wornOff] = off.map((plane) =>
    followEdges(
      small,
      plane.map((value) => clamp(value)),
      5,
      4e-4,
    ),
  ) as [Mask, Mask, Mask];
  const isHair = Uint8Array.from(hairOff, (value, at) =>
    (person[at] as number) > 0.3 && value < (skinOff[at] as number) && value < (wornOff[at] as number) ? 1 : 0,
  );
  const hanging = joined(isHair, over, w);
  const kinds = [new Float32Array(w * h), new Float32Array(w * h), new Float32Array(w * h)] as const;
  for (let at = 0; at < w * h; at++) {
    const kind = hanging[at] ? 0 : (skinOff[at] as number) < (wornOff[at] as number) ? 1 : 2;
    kinds[kind][at] = 1;
  }
  const middle = await resize(photo, Math.min(photo.width, w * 1.6), Math.min(photo.height, h * 1.6));
  const [hair, clothes] = (await Promise.all(
    [kinds[0], kinds[2]].map(async (kind) => {
      const large = await resizeMask(kind, small, middle.width, middle.height);
      return resizeMask(followEdges(middle, large, 3, 2e-4), middle, photo.width, photo.height);
    }),
  )) as [Mask, Mask];
  const skin = new Float32Array(people.length);
  for (let at = 0; at < people.length; at++) {
    const cover = people[at] as number;
    const ofHair = smooth(0.3, 0.7, hair[at] as number);
    const ofClothes = Math.min(1 - ofHair, smooth(0.3, 0.7, clothes[at] as number));
    hair[at] = ofHair * cover;
    clothes[at] = ofClothes * cover;
    skin[at] = (1 - ofHair - ofClothes) * cover;
  }
  return { hair, skin, clothes };
}
