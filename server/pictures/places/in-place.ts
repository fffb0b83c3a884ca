import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { ownColours, withoutShine } from '../base/clean-cut.ts';
import { toldEdgesOf } from '../base/fine-edges.ts';
import { type Photo, resize } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { animalsOf, facelessOf, petsIn } from '../base/subject.ts';
import { mixPhotos, wellLit, withoutVeil } from '../base/tone.ts';
import type { Brief, Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import type { UserPhoto } from '../user-photo.ts';
import { aboveLeftovers, belongsThere, withoutSeat } from './at-home.ts';
import { withoutCaps } from './bare-heads.ts';
import { withoutBystanders } from './bystanders.ts';
import { withCalmHair } from './calm-hair.ts';
import { withClearLenses } from './clear-lenses.ts';
import { closelyCut } from './closely-cut.ts';
import { areGrey, strangeness } from './coloured.ts';
import { covered } from './covered.ts';
import { withEvenSeams } from './even-seams.ts';
import { isDim, isFlashed, withoutFlash } from './flash.ts';
import { cutSides, type Framing, framed, type People } from './frame.ts';
import { withCalmHands } from './hands.ts';
import { tuned } from './light.ts';
import { locksOf } from './locks.ts';
import { isInNight } from './own-night.ts';
import { withOwnTable } from './own-table.ts';
import { inPlainLight } from './plain-light.ts';
import { asPrint } from './print.ts';
import { inAirOf, type Scene, setBefore, takeTo } from './set-before.ts';

/** Those whom a photo is of, without anybody who only passed by, or nothing where no face is. */
export async function peopleIn(user: UserPhoto): Promise<People | undefined> {
  const [photo, outline, faces] = [await user.at(), await user.people(), await user.faces()];
  if (!outline) return;
  const locks = await user.find('locks-3', () => locksOf(photo, outline, faces));
  const own = await withoutBystanders({ photo, mask: outline, faces });
  const pets = await petsIn(user);
  const marks = { locks };
  const clear = withClearLenses({ ...own, marks });
  return pets ? { ...clear, mask: clear.mask.map((cover, at) => Math.max(cover, pets[at] as number)) } : clear;
}

const cut = new WeakMap<UserPhoto, Promise<People | undefined>>();

/** The same people, cut out, in a light that suits other places. They belong to all pictures of the photo: change copies only. */
export function cutOut(user: UserPhoto): Promise<People | undefined> {
  const known = cut.get(user);
  if (known !== undefined) return known;
  const found = user
    .share('cut', () => inGoodLight(user))
    .then((both) => {
      if (both?.signLit) inSignLight.set(both.people, both.signLit);
      return both?.people;
    });
  cut.set(user, found);
  found.catch(() => cut.delete(user));
  return found;
}

async function inGoodLight(user: UserPhoto): Promise<{ people: People; signLit: People | undefined } | undefined> {
  const people = await peopleIn(user);
  if (!people) return;
  const fine = await user.find('fine-13', async () => {
    const { told } = toldEdgesOf(people.photo, people.mask, await user.foreground(), people.faces);
    const { width, height } = people.photo;
    const hair = soften(people.marks?.locks ?? told, width, height, Math.max(width, height) / 200);
    const lenses = people.marks?.fine;
    return told.map((share, at) => Math.max(share * smooth(0.02, 0.15, hair[at] as number), lenses?.[at] ?? 0));
  });
  const ready = await suited(withEvenSeams({ ...people, marks: { ...people.marks, fine } }));
  return { people: ready, signLit: inSignLight.get(ready) };
}

/** People without the lamps, the dark and the colours of their own place. */
export async function suited(seen: People): Promise<People> {
  const { photo, mask, faces, marks } = seen;
  // First of all: with more light or less haze, the colours of signs get stronger than any skin.
  const even = await inPlainLight(seen);
  // The wall is told from hair in its own light.
  const clean = withoutShine(ownColours(withoutVeil(even.photo, mask, faces), mask), mask, faces);
  const calm = withoutFlash({ photo: clean, mask, faces }).photo;
  const lit = wellLit(calm, mask, faces);
  const plain = await withoutCaps({ photo: lit, mask, faces, marks });
  const ready = withCalmHair(await withCalmHands(plain));
  if (strangeness(seen) > 0.043 && !areGrey(seen)) {
    const half = ownColours(mixPhotos(photo, wellLit(photo, mask, faces), 0.5), mask);
    inSignLight.set(ready, withCalmHair({ ...plain, photo: half }));
  }
  return ready;
}

/** The same people in the light of signs and coloured lamps, for those on whom it was. */
const inSignLight = new WeakMap<People, People>();

/** Who goes along without a face: people who turn away, or else pets. */
export async function cutFaceless(photo: UserPhoto): Promise<(People & { isPet: boolean }) | undefined> {
  const [people, pets] = [await facelessOf(photo), await petsIn(photo)];
  const outline = people ?? (await animalsOf(photo));
  if (!outline) return;
  const whole = await photo.at();
  const all = people && pets ? people.map((cover, at) => Math.max(cover, pets[at] as number)) : outline;
  const mask = await closelyCut(photo, all);
  return { photo: ownColours(withoutVeil(whole, mask), mask), mask, faces: [], isPet: !people || pets !== undefined };
}

/** Pictures of one photo are taken from different spots. */
const framings: Framing[] = [
  { zoom: 1, isClose: true },
  { zoom: 0.94, aside: 0.05, isClose: true },
  { zoom: 1.12, isClose: true },
  { zoom: 1.04, aside: -0.05, isClose: true },
];

/** One picture of a row of four that differ, and how often that row came before. */
export interface Turn extends Brief {
  turn: number;
  round: number;
  /** Whether people are lit by a camera's flash, as by night. */
  isFlashed: boolean;
  /** Whether their photo was taken in the dark. */
  isDim: boolean;
  /** Whether what was around them is as dark as black hair. */
  isInNight: boolean;
  /** Whether they are in the light of signs, as in their photo. */
  isSignLit: boolean;
}

/** Who is smaller than this share of a photo's height belongs to the landscape. */
export const smallestFace = 0.03;

/** Of a group around a long table, only heads at the edges would be seen. */
const fills = ({ mask, faces }: People) =>
  faces.length < 2 || mask.reduce((sum, cover) => sum + cover, 0) > mask.length * 0.24;

/** Weaker than this, only the light changes: somebody half here and half there would be seen twice. */
const placeIsThere = 0.35;

/** How a look treats people that are cut out, and photos where nobody can be. */
interface Ways {
  people: (people: People, turn: Turn) => Promise<Photo>;
  /** For those who belong to where they are. Else they are cut out as well. */
  atHome?: (people: People, turn: Turn) => Promise<Photo>;
  whole: (photo: Photo, turn: Turn, hasPeople: boolean) => Promise<Photo>;
  /** How they lie in the picture; else as near as in their photo. */
  placed?: (people: People, size: Size) => Promise<People>;
  /** Pets are cut out as well. They have no face for what is laid on faces. */
  takesPets?: boolean;
  /** A photo without people is refused. */
  isForSomebody?: boolean;
  /** The place has coloured lamps: whom such lamps lit already keeps their light. */
  hasSigns?: boolean;
  /** Gives those who are cut out their marks. */
  marked?: (people: People, user: UserPhoto) => Promise<People>;
}

/** A look with a row of four pictures that differ. */
export const staged =
  ({
    people: stage,
    atHome: stay,
    whole: treat,
    placed,
    takesPets = false,
    isForSomebody = false,
    hasSigns = false,
    marked = async (people) => people,
  }: Ways): Recipe =>
  async (brief) => {
    const { photo, size, variant, strength } = brief;
    const whole = await photo.at();
    const { width, height } = size ?? whole;
    const plain = await cutOut(photo);
    const signLit = hasSigns && plain ? inSignLight.get(plain) : undefined;
    const people = signLit ?? plain;
    const turn = {
      ...brief,
      turn: variant % framings.length,
      round: Math.floor(variant / framings.length),
      isSignLit: signLit !== undefined,
      isFlashed: people !== undefined && isFlashed({ ...people, photo: whole }),
      isDim: people !== undefined && isDim({ ...people, photo: whole }),
      isInNight: people !== undefined && isInNight({ ...people, photo: whole }),
    };
    const [first] = people?.faces ?? [];
    const isClose = first && first.bottom - first.top > whole.height * smallestFace;
    // What is alike in the next row is at least seen from elsewhere.
    const framing = framings[(turn.turn + turn.round) % framings.length] as Framing;
    const takesFaceless = takesPets && !people && strength >= placeIsThere;
    const found = takesFaceless ? await cutFaceless(photo) : undefined;
    // Whose head the photo cuts off can't stand anywhere else.
    const faceless = found && (found.isPet || !cutSides(found.mask, found.photo).top) ? found : undefined;
    // Pets whom the photo cuts off stay where they are in it, the others stand on the ground.
    if (faceless?.isPet) {
      const isCut = cutSides(faceless.mask, faceless.photo).bottom;
      const pets =
        placed ?? (isCut ? covered : (pets: People, size: Size) => framed(pets, size, { ...framing, isClose: false }));
      return stage(await pets(faceless, { width, height }), turn);
    }
    const goer = isClose ? people : faceless;
    if (isForSomebody && !goer)
      throw new Refusal(takesPets ? 'Choose a photo with a person in it.' : 'Choose a photo with a face in it.');
    const set = (goer: People) => (placed ? placed(goer, { width, height }) : framed(goer, { width, height }, framing));
    const takenAway = async (cut: People) => {
      const goer = await marked(cut, photo);
      if (!stay || !(await belongsThere(photo, goer))) return stage(await set(await aboveLeftovers(photo, goer)), turn);
      const seated = placed ? undefined : await withOwnTable(photo, goer);
      if (seated) return stage(await covered(seated, { width, height }), turn);
      const near = await withoutSeat(photo, await aboveLeftovers(photo, goer), { width, height });
      return near && fills(near)
        ? stage(placed ? await placed(near, { width, height }) : near, turn)
        : stay(await covered({ ...goer, photo: whole }, { width, height }), turn);
    };
    if (goer && strength >= placeIsThere) return takenAway(goer);
    const own = await resize(whole, width, height, 'cover');
    const here = await treat(own, turn, isClose === true);
    return strength < placeIsThere ? mixPhotos(own, here, strength / placeIsThere) : here;
  };

/** Stronger than usual, a place throws more of its light on people, and the whole picture glows in its colours. */
function strengthened({ light, finish = {}, ...scene }: Scene, strength: number): Scene {
  const more = strength - 0.5;
  const { bloom = 0.35, saturation = 1.05, contrast = 1, vignette = 0.25 } = finish;
  return {
    ...scene,
    light: tuned(light, strength),
    finish: {
      ...finish,
      bloom: bloom * (1 + 0.9 * more),
      saturation: saturation * (1 + 0.5 * more),
      contrast: contrast * (1 + 0.2 * more),
      vignette: vignette + 0.5 * Math.max(0, more),
    },
  };
}

/** Changes people before they are set before a place. */
type Dress = (people: People) => Promise<People>;

const away =
  (isForSomebody: boolean, hasSigns = false) =>
  (sceneOf: (turn: Turn) => Scene, dressed: Dress = async (people) => people): Recipe => {
    const lit = (turn: Turn) => strengthened(sceneOf(turn), turn.strength);
    return staged({
      isForSomebody,
      hasSigns,
      takesPets: true,
      people: async (people, turn) =>
        setBefore(await dressed(people), {
          ...lit(turn),
          isFlashed: turn.isFlashed,
          isDim: turn.isDim && !turn.isSignLit,
          isInNight: turn.isInNight,
          isSignLit: turn.isSignLit,
        }),
      // The light of a place over an office is no place.
      atHome: ({ photo }, turn) => {
        const scene = lit(turn);
        // One of the four: all of them would be alike.
        return turn.isSignLit && turn.turn === 0 && scene.front
          ? inAirOf(photo, scene)
          : asPrint(photo, scene, turn.turn);
      },
      whole: (photo, turn, hasPeople) =>
        hasPeople || turn.strength < placeIsThere
          ? takeTo(photo, sceneOf(turn), false)
          : asPrint(photo, lit(turn), turn.turn),
    });
  };

/** A look that sets people before a place, another one at each turn. */
export const awayTo = away(false);
/** The same, among signs and coloured lamps. */
export const awayToSigns = away(false, true);
/** The same for what no street or cup can do, such as sitting at a campfire: those are refused. */
export const somebodyAt = away(true);

export type Row<T> = readonly [T, T, T, T];

/** Takes what belongs to a turn out of a row of four: in another one, if there is one, for those who were lit by a flash or hardly at all. */
export const at = <T>(
  turn: Pick<Turn, 'turn'> & Partial<Pick<Turn, 'isFlashed' | 'isDim'>>,
  row: Row<T>,
  evening = row,
): T => (turn.isFlashed || turn.isDim ? evening : row)[turn.turn] as T;
