import { seeded } from '../../../art/kit/random.ts';
import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import type { Seen } from '../../base/seen.ts';
import { type Grown, grown, type Plant } from './blossoms.ts';
import { type Bunch, bunches, inColour, lay, lightOn, type Stem, type Style } from './bouquet.ts';

/** Flowers right before the lens, out of focus, in the lower corners of a photo. */
export function amongFlowers(photo: Photo, faces: readonly Face[], { turn, colour, isGrey = false }: Style): Photo {
  const { width, height } = photo;
  const bunch = inColour(bunches[turn % 4] as Bunch, colour);
  const made = { ...photo, data: photo.data.slice() };
  const random = seeded(turn + 23);
  const far = Math.min(width, height * 1.3);
  const [face] = faces;
  const lit = face ? lightOn(photo, face) : { level: 0.95, red: 0, yellow: 0, isFromRight: false };
  const lowest = Math.max(0, ...faces.map(({ bottom }) => bottom));
  // Nothing grows before faces.
  const room = Math.min(far * 0.3, (height - lowest) * 0.8);
  const stems = Array.from({ length: 26 }, (_, index) => {
    const share = (index + 0.5) / 26;
    const beside = Math.abs(share - 0.5) * 2;
    const kind = index % 3;
    const isLeaf = index % 2 === 0;
    const across = room * (isLeaf ? 0.6 : 0.45 + 0.3 * random()) * (0.55 + 0.45 * beside);
    return {
      ...{ plant: isLeaf ? 'leaf' : (bunch.plants[kind] as Plant), colour: bunch.colours[kind] as Seen, across },
      x: width * share,
      y: height - room * (0.62 * beside ** 2 * random() + (isLeaf ? 0.12 : 0)) + across * 0.12,
      right: (random() - 0.5) * 0.8,
      down: -0.35,
      spin: isLeaf ? (random() - 0.5) * 1.2 : random() * 6.3,
    } satisfies Stem;
  }).sort((a, b) => Number(b.plant === 'leaf') - Number(a.plant === 'leaf'));
  for (const [index, stem] of stems.entries()) {
    const flower = grown(stem.plant, stem.colour, stem.across, stem, index);
    lay(made, outOfFocus(flower, stem.across * 0.035), stem, lit, isGrey);
  }
  return made;
}

function outOfFocus({ side, data, cover }: Grown, radius: number): Grown {
  const soft = soften(cover, side, side, radius);
  const made = new Uint8ClampedArray(data.length);
  for (let part = 0; part < 3; part++) {
    const plane = soften(
      cover.map((own, at) => own * (data[at * 3 + part] as number)),
      side,
      side,
      radius,
    );
    for (let at = 0; at < plane.length; at++)
      made[at * 3 + part] = (plane[at] as number) / Math.max(1e-3, soft[at] as number);
  }
  return { side, data: made, cover: soft };
}
