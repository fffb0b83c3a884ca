import { closely, ownColours, withoutShine } from '../base/clean-cut.ts';
import { isColourless } from '../base/colourless.ts';
import { type Photo, resize } from '../base/photo.ts';
import { animalsOf, facelessOf } from '../base/subject.ts';
import { balanced, mixPhotos, wellLit } from '../base/tone.ts';
import type { Brief, Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import type { UserPhoto } from '../user-photo.ts';
import { atHome, belongsThere, headAndShoulders } from './at-home.ts';
import { withoutBystanders } from './bystanders.ts';
import { covered } from './covered.ts';
import { cutSides, type Framing, framed, type People } from './frame.ts';
import { inMainTone, tuned } from './light.ts';
import { asPrint } from './print.ts';
import { type Scene, setBefore, takeTo } from './set-before.ts';

/** People cut out of a photo, or nothing where no face is. */
export async function cutOut(photo: UserPhoto): Promise<People | undefined> {
  const [whole, outline, all] = [await photo.at(), await photo.people(), await photo.faces()];
  if (!outline) return;
  const { mask, faces } = await withoutBystanders({
    photo: whole,
    mask: closely(whole, outline, all),
    faces: all,
  });
  const lit = balanced(wellLit(whole, mask, faces), mask, faces);
  return { photo: withoutShine(ownColours(lit, mask), mask, faces), mask, faces };
}

/** Who goes along without a face: people who turn away, or else pets. */
export async function cutFaceless(photo: UserPhoto): Promise<(People & { isPet: boolean }) | undefined> {
  const people = await facelessOf(photo);
  const outline = people ?? (await animalsOf(photo));
  if (!outline) return;
  const whole = await photo.at();
  const mask = closely(whole, outline, []);
  return { photo: ownColours(whole, mask), mask, faces: [], isPet: !people };
}

/** Pictures of one photo are taken from different spots. */
const framings: Framing[] = [{ zoom: 1 }, { zoom: 0.86, aside: 0.07 }, { zoom: 1.12 }, { zoom: 0.93, aside: -0.07 }];

/** One picture of a row of four that differ, and how often that row came before. */
export interface Turn extends Brief {
  turn: number;
  round: number;
}

/** Who is smaller than this share of a photo's height belongs to the landscape. */
export const smallestFace = 0.03;

/** The change begins with the light; from here on the place comes too, and from there on it's complete. */
const [placeBegins, placeIsThere] = [0.2, 0.4];

/** How a look treats people that are cut out, and photos where nobody can be. */
interface Ways {
  people: (people: People, turn: Turn) => Promise<Photo>;
  /** For those who belong to where they are. Else they are cut out as well. */
  atHome?: (people: People, turn: Turn) => Promise<Photo>;
  whole: (photo: Photo, turn: Turn, hasPeople: boolean) => Promise<Photo>;
  /** Pets are cut out as well. They have no face for what is laid on faces. */
  takesPets?: boolean;
  /** A photo without people is refused. */
  isForSomebody?: boolean;
}

/** A look with a row of four pictures that differ. */
export const staged =
  ({ people: stage, atHome: stay, whole: treat, takesPets = false, isForSomebody = false }: Ways): Recipe =>
  async (brief) => {
    const { photo, size, variant, strength } = brief;
    const turn = { ...brief, turn: variant % framings.length, round: Math.floor(variant / framings.length) };
    const whole = await photo.at();
    const { width, height } = size ?? whole;
    const people = await cutOut(photo);
    const [first] = people?.faces ?? [];
    const isClose = first && first.bottom - first.top > whole.height * smallestFace;
    // What is alike in the next row is at least seen from elsewhere.
    const framing = framings[(turn.turn + turn.round) % framings.length] as Framing;
    const takesFaceless = takesPets && !people && !photo.isUncut && strength >= placeIsThere;
    const faceless = takesFaceless ? await cutFaceless(photo) : undefined;
    if (faceless && stay && !faceless.isPet)
      return stay(await covered({ ...faceless, photo: whole }, { width, height }), turn);
    if (faceless) {
      const isWhole = !faceless.isPet && !Object.values(cutSides(faceless.mask, whole)).includes(true);
      // Pets stay where they are in the photo, so that its edges cut them off as before.
      const goer = await (isWhole
        ? framed(faceless, { width, height }, framing)
        : covered(faceless, { width, height }));
      return stage(goer, turn);
    }
    if (isForSomebody && !isClose)
      throw new Refusal(takesPets ? 'Choose a photo with a person in it.' : 'Choose a photo with a face in it.');
    const takenAway = async (goer: People) => {
      if (!stay || !(await belongsThere(photo, goer)))
        return stage(await framed(goer, { width, height }, framing), turn);
      const near = await headAndShoulders(photo, goer, { width, height });
      return near ? stage(near, turn) : stay(await covered({ ...goer, photo: whole }, { width, height }), turn);
    };
    const away = people && isClose && strength > placeBegins ? await takenAway(people) : undefined;
    if (away && strength >= placeIsThere) return away;
    const own = await resize(whole, width, height, 'cover');
    const here = mixPhotos(
      own,
      await treat(own, turn, isClose === true),
      Math.min(1, isClose ? strength / placeBegins : strength * 2),
    );
    return away ? mixPhotos(here, away, (strength - placeBegins) / (placeIsThere - placeBegins)) : here;
  };

const withNobody = (photo: Photo): People => ({
  photo,
  mask: new Float32Array(photo.width * photo.height),
  faces: [],
});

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

const away =
  (isForSomebody: boolean) =>
  (sceneOf: (turn: Turn) => Scene): Recipe => {
    const lit = (turn: Turn) => strengthened(sceneOf(turn), turn.strength);
    return staged({
      isForSomebody,
      takesPets: true,
      async people(people, turn) {
        const picture = await setBefore(people, lit(turn));
        return isColourless(await turn.photo.at()) ? inMainTone(picture, people.mask) : picture;
      },
      atHome: (people, turn) => atHome(people, lit(turn), turn.turn),
      async whole(photo, turn, hasPeople) {
        if (turn.photo.isUncut) return asPrint(photo, sceneOf(turn), turn.turn);
        return hasPeople ? takeTo(photo, sceneOf(turn), false) : atHome(withNobody(photo), lit(turn), turn.turn);
      },
    });
  };

/** A look that sets people before a place, another one at each turn. */
export const awayTo = away(false);
/** The same for what no street or cup can do, such as sitting at a campfire: those are refused. */
export const somebodyAt = away(true);

/** Takes what belongs to a turn out of a row of four. */
export const at = <T>({ turn }: Pick<Turn, 'turn'>, row: readonly [T, T, T, T]): T => row[turn] as T;
