import { Picture, type Size } from '../../art/kit/picture.ts';
import { freshen, mixPhotos } from '../base/tone.ts';
import { coloured } from '../places/coloured.ts';
import { cutSides, type People } from '../places/frame.ts';
import { awayTo } from '../places/in-place.ts';
import type { Light } from '../places/light.ts';
import type { Layer } from '../places/set-before.ts';
import { inView, viewed } from '../places/views.ts';
import { likenessOf } from '../techniques/likeness.ts';

/** A soft lamp above the table: people keep their own colours in it, also where the moon is of clay. */
const lamp: Light = { key: [1.06, 1, 0.93], from: [0.5, -0.55, 0.6], around: [0.42, 0.42, 0.43], rim: [0.5, 0.5, 0.5] };

/**
 * How high the toys before people are, and how much of them lies below the picture, in widths of their strip: behind a whole hill
 * people would stand to their waists in it. And how bright white is in the view that tells what it covers.
 */
const strip = { tall: 0.18, low: 0.055, white: 0.6 };

/** Toys before people, who look into this world like giants. Who is seen down to the feet stands in it. */
const before = (view: string): Layer => ({
  isEverywhere: true,
  async draw(size, people, isMirrored = false) {
    const empty = new Picture(size.width, size.height);
    if (!people || !cutSides(people.mask, people.photo).bottom) return empty;
    const side = Math.max(size.width, size.height);
    const drop = Math.max(strip.low * side, lowestNeck(people) - (size.height - strip.tall * side));
    if (drop > strip.tall * side * 0.7) return empty;
    const square = { width: side, height: side };
    const [toys, cover] = (await Promise.all(
      ['front', 'cover'].map((part) => viewed({ view: `${view}-${part}` }, square, isMirrored)),
    )) as [Picture, Picture];
    return lowered(toys, cover, size, Math.round(drop));
  },
});

/** How far down faces reach, with their necks and some of their shoulders: heads alone would lie among the houses. */
const lowestNeck = ({ faces }: People) => Math.max(0, ...faces.map(({ top, bottom }) => bottom + (bottom - top) * 0.8));

/** The lower middle of a square strip of toys, so much lower. */
function lowered(toys: Picture, cover: Picture, { width, height }: Size, drop: number): Picture {
  const out = new Picture(width, height);
  const [left, top] = [(toys.width - width) >> 1, toys.height - height - drop];
  for (let y = Math.max(0, -top); y < height; y++)
    for (let x = 0; x < width; x++) {
      const [from, to] = [((y + top) * toys.width + x + left) * 4, (y * width + x) * 4];
      for (let part = 0; part < 3; part++) out.data[to + part] = toys.data[from + part] as number;
      out.data[to + 3] = Math.min(1, (cover.data[from] as number) / strip.white);
    }
  return out;
}

/** How much of the photo itself is left. */
const ownShare = 0.55;

/** People as soft and even as painted toys, but with their own faces: photos would look pasted in among them. */
async function soft(people: People): Promise<People> {
  // Painted, the light of signs would be patches that nobody can take back.
  const plain = await coloured(people);
  const { photo } = await likenessOf(plain, { range: 20, rounds: 3, planes: 0.45 });
  // Folds and cheeks need some of the photo, or a shirt is a balloon.
  return { ...people, photo: freshen(mixPhotos(photo, plain.photo, ownShare), 0, 1.12) };
}

/** A village in summer, one in a winter's night, blossoms and balloons, and a bay: all of clay, and as small as toys. */
export const toyWorld = awayTo(({ turn }) => {
  const view = `toys-${turn + 1}`;
  return {
    ...inView(view),
    light: lamp,
    // A little world lies in one light: shirts would end in the dark.
    modelling: 0.35,
    front: [before(view)],
  };
}, soft);
