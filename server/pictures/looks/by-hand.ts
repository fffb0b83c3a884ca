import { clamp } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { seeded } from '../../art/kit/random.ts';
import { isColourless } from '../base/colourless.ts';
import { layOver } from '../base/people.ts';
import { type Photo, resize } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import { levels, mixPhotos } from '../base/tone.ts';
import { covered } from '../places/covered.ts';
import type { Framing, People } from '../places/frame.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { flat, type Ink } from '../techniques/inks.ts';
import { inOneTone, type Model, sharedModel, type Tone } from '../techniques/model.ts';
import { lightIn } from '../techniques/own-tone.ts';
import { isFull } from '../techniques/panel.ts';
import { posed } from '../techniques/sitters.ts';
import type { UserPhoto } from '../user-photo.ts';

/** What a hand-made picture is made from. */
export interface Work {
  people: People;
  /** They are cut out, and get a ground of the look's own. Else the photo is drawn as a whole. */
  isAway: boolean;
  /** Those who are cut out are animals: nothing is known of them but their colours. */
  isPet: boolean;
  /** Nobody knows the photo's colours. */
  isGrey: boolean;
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

interface Terms {
  /** So many people still have faces in it. */
  most?: number;
  /** Its own inks and its place make the colours: a black and white photo goes into them as an old print. */
  isInked?: boolean;
}

/** Sheets behind people who leave no room for a place: what they really had behind them is often a dark wall. */
const sheets: readonly Ink[] = [
  [190, 221, 230],
  [247, 214, 186],
  [213, 206, 236],
  [216, 230, 196],
];

const tones: readonly Tone[] = [
  [0.8, 1.02, 1.3],
  [1.22, 1, 0.8],
  [0.84, 1.14, 1.04],
  [0.94, 1, 1.08],
];

/** How light the middle tone of a picture is at least, from 0 to 1, and how far a curve goes for it. */
const [leastMiddle, mostCurve] = [0.3, 0.55];

/** Where people stay in a dark room, all of it is drawn in more light: else hardly anything of the drawing would be seen. */
function outOfTheDark(photo: Photo): Photo {
  const [middle = 255] = levels(photo, [0.5]);
  const power = clamp(Math.log(leastMiddle) / Math.log(clamp(middle / 255, 0.01, 0.99)), mostCurve, 1);
  if (power === 1) return photo;
  const gains = Float32Array.from({ length: 256 }, (_, light) => (Math.max(light, 4) / 255) ** (power - 1));
  const data = photo.data.slice();
  for (let at = 0; at < data.length; at += 3) {
    const gain = gains[Math.round(lightness(photo.data, at))] as number;
    for (let part = at; part < at + 3; part++) data[part] = (data[part] as number) * gain;
  }
  return { ...photo, data };
}

async function asItIs(photo: UserPhoto): Promise<Model> {
  const old = await photo.at();
  return { old, whole: old, mask: await photo.people(), faces: await photo.faces() };
}

/**
 * A look that is drawn, painted or built anew. `plain` leaves everything in its place: weaker than usual, a look is laid
 * over the photo.
 */
export const byHand =
  (plain: Way, made: Way, { most = Number.POSITIVE_INFINITY, isInked = false }: Terms = {}): Recipe =>
  async ({ photo, size, larger, variant, seed, strength }) => {
    const isHint = strength < awayBegins;
    const isGrey = await photo.find('colourless-1', async () => isColourless(await photo.at()));
    const isPrint = isGrey && isInked && !isHint;
    const { old, whole, mask, faces, sitters, cut } = await (isHint ? asItIs(photo) : sharedModel(photo, isPrint));
    if (!isHint && faces.length > most) throw new Refusal('Choose a photo with five people at most.');
    const wanted = size ?? sizeOf(whole, larger);
    const finer = Math.ceil(Math.sqrt((wanted.width * wanted.height) / largestDraft));
    const draft = { width: Math.round(wanted.width / finer), height: Math.round(wanted.height / finer) };
    const turn = variant % framings.length;
    const away = sitters && cut && (await posed(photo, { ...sitters, photo: cut }, draft, framings[turn] as Framing));
    const still = {
      photo: isHint || away ? whole : outOfTheDark(whole),
      mask: mask ?? new Float32Array(whole.width * whole.height),
      faces,
    };
    const people = away ?? (await covered({ ...still, marks: sitters?.marks }, draft));
    if (away && isFull(people.mask))
      people.photo = layOver(flat(draft, sheets[turn] as Ink), people.photo, people.mask);
    /** Of the largest face: in the picture, and in the photo. */
    const lights = (made: Photo): [number, number] => {
      const [[first], [own]] = [people.faces, faces];
      return first && own ? [lightIn(made, first, made.width / people.photo.width), lightIn(old, own)] : [0.5, 0.5];
    };
    const inColours = await (isHint ? plain : made)({
      people,
      turn,
      isAway: away !== undefined,
      isPet: sitters?.isPet === true,
      isGrey,
      finer,
      coarse: 0.5 + strength,
      round: Math.floor(variant / framings.length),
      random: seeded(seed),
    });
    const drawn = isGrey && !isPrint ? inOneTone(inColours, tones[turn] as Tone, ...lights(inColours)) : inColours;
    if (!isHint) return drawn;
    const own = await resize(people.photo, drawn.width, drawn.height);
    return mixPhotos(own, drawn, strength / awayBegins);
  };
