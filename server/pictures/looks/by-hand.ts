import type { Size } from '../../art/kit/picture.ts';
import { seeded } from '../../art/kit/random.ts';
import { layOver, ownColours } from '../base/people.ts';
import { type Photo, resize } from '../base/photo.ts';
import { freshen, mixPhotos, wellLit } from '../base/tone.ts';
import { isColourless } from '../mending/fading.ts';
import { tinted } from '../mending/tint.ts';
import { withoutBystanders } from '../places/bystanders.ts';
import { covered } from '../places/covered.ts';
import { type Framing, framed, type People } from '../places/frame.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { flat, type Ink } from '../techniques/inks.ts';
import { isFull } from '../techniques/panel.ts';

/** What a hand-made picture is made from. */
export interface Work {
  people: People;
  /** They are cut out, and get a ground of the look's own. Else the photo is drawn as a whole. */
  isAway: boolean;
  /** How many times as large as its draft the picture becomes: the same picture, with finer lines. */
  finer: number;
  /** From 0.9 to 1.5: how broad strokes, dots and pieces are. */
  coarse: number;
  /** Its place in the row of four, and how often that row came before. */
  turn: number;
  round: number;
  random: () => number;
}

/** Where the camera stands in the four pictures of a draw. */
const framings: Framing[] = [{ zoom: 1 }, { zoom: 0.88, aside: 0.05 }, { zoom: 1.1 }, { zoom: 0.93, aside: -0.06 }];
/** Who is smaller than this share of a picture belongs to the landscape. */
const smallestFace = 0.035;
/** Below, the photo shines through, and its place stays. */
const awayBegins = 0.4;
/** Pixels of the largest draft. Larger pictures are drawn finer, not other. */
const largestDraft = 1_700_000;

/** Small photos get room for lines. */
function sizeOf({ width, height }: Size, larger = 1): Size {
  const scale = larger * Math.max(1, 1024 / Math.max(width, height));
  return { width: Math.round(width * scale), height: Math.round(height * scale) };
}

type Way = (work: Work) => Promise<Photo>;

/** Sheets behind people who leave no room for a place: what they really had behind them is often a dark wall. */
const sheets: readonly Ink[] = [
  [190, 221, 230],
  [247, 214, 186],
  [213, 206, 236],
  [216, 230, 196],
];

/**
 * A look that is drawn, painted or built anew. `plain` leaves everything in its place: weaker than usual, a look is laid
 * over the photo. `most`: so many people still have faces in it.
 */
export const byHand =
  (plain: Way, made: Way, most = Number.POSITIVE_INFINITY): Recipe =>
  async ({ photo, size, larger, variant, seed, strength }) => {
    const [old, outline, all] = [await photo.at(), await photo.people(), await photo.faces()];
    const isHint = strength < awayBegins;
    const isClose = all.some(({ top, bottom }) => bottom - top > old.height * smallestFace);
    const isAway = outline !== undefined && isClose && !isHint;
    const { mask, faces } = isAway
      ? await withoutBystanders({ photo: old, mask: outline, faces: all })
      : { mask: outline, faces: all };
    if (!isHint && faces.length > most) throw new Refusal('This look has room for five people at most.');
    const coloured = isColourless(old) ? await tinted(old, mask, faces) : old;
    const fresh = mask && !isHint ? freshen(coloured, 0.4, 1) : coloured;
    const whole = mask && !isHint ? wellLit(fresh, mask, faces) : fresh;
    const wanted = size ?? sizeOf(whole, larger);
    const finer = Math.ceil(Math.sqrt((wanted.width * wanted.height) / largestDraft));
    const draft = { width: Math.round(wanted.width / finer), height: Math.round(wanted.height / finer) };
    const turn = variant % framings.length;
    const people =
      isAway && mask
        ? await framed({ photo: ownColours(whole, mask), mask, faces }, draft, framings[turn] as Framing)
        : await covered({ photo: whole, mask: mask ?? new Float32Array(whole.width * whole.height), faces }, draft);
    if (isAway && isFull(people.mask))
      people.photo = layOver(flat(draft, sheets[turn] as Ink), people.photo, people.mask);
    const drawn = await (isHint ? plain : made)({
      people,
      turn,
      isAway,
      finer,
      coarse: 0.5 + strength,
      round: Math.floor(variant / framings.length),
      random: seeded(seed),
    });
    if (!isHint) return drawn;
    const own = await resize(people.photo, drawn.width, drawn.height);
    return mixPhotos(own, drawn, strength / awayBegins);
  };
