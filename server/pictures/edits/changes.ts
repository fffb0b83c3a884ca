/*
 * Turns the wishes read from a sentence into a changed photo, in three passes: first the people,
 * then the place around them, then light, tone and style. The passes hand on one running picture
 * with its mask and faces, and a pass builds on what the one before left there. Wishes go through
 * a shared step that either replaces that picture and counts a change, or keeps the picture and
 * collects the refusal, so one impossible wish doesn't stop the others. Errors that aren't
 * refusals end the whole run.
 */
import { skinColors } from '../../words/colors.ts';
import { type EditReading, isSparing, piecesOf, readEdit } from '../../words/edits.ts';
import type { Color, Hour, Part } from '../../words/table.ts';
import type { Face } from '../base/faces.ts';
import { layOver } from '../base/people.ts';
import { type Mask, type Photo, resize } from '../base/photo.ts';
import { balanced, freshen, wellLit } from '../base/tone.ts';
import { skyward } from '../places/backdrop.ts';
import type { People } from '../places/frame.ts';
import { takeTo } from '../places/set-before.ts';
import type { Brief } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { inTone } from '../tools/bodies/skin-tone.ts';
import { partsIn } from '../tools/bodies/worn.ts';
import { bodyContour } from '../tools/body-contour.ts';
import { expression } from '../tools/expression.ts';
import { faceIn } from '../tools/faces/face.ts';
import { hair } from '../tools/hair.ts';
import { madeUp } from '../tools/makeup.ts';
import { smoothed, withWhiteTeeth } from '../tools/retouch.ts';
import { adorned } from './adorned.ts';
import { before, blurredBehind, isSight, isUnseen, longest, outOfFocus, sceneOf } from './background.ts';
import { colored, isColorable } from './colored.ts';
import { isHat } from './hats/wish.ts';
import { motifOf } from './painted/motifs.ts';
import { inTime, isLeafy, seasonable, skyBehind } from './seasons.ts';
import { styled } from './styled.ts';
import { effects, shadesOf, toned, tones } from './tones.ts';
import { paintedWall } from './walls.ts';

/** Neon needs a night to shine in. */
const neonCity = 'a city on a rainy night';

/** The editor's hair tool has a row for it. */
const longHair = 31008;

/** Which expression somebody wants; who is to stop smiling for it gets no smile. */
const looks = [
  ['serious', 'Serious'],
  ['surprised', 'Surprise'],
  ['calm', 'Calm'],
  ['smile', 'Smile'],
] as const;

/** When a sky has a colour. */
const hourOfSky: Partial<Record<Color, Hour>> = {
  blue: 'day',
  pink: 'dawn',
  purple: 'dawn',
  red: 'dusk',
  orange: 'dusk',
  yellow: 'dusk',
  gold: 'dusk',
  black: 'night',
};

/** Good light and clear colours. */
function fresh({ photo, mask, faces }: People): Photo {
  const clear = freshen(photo, 0.8, 1.12);
  // Both steps after the freshening measure by faces, so a photo without any is only freshened.
  return faces.length ? balanced(wellLit(clear, mask, faces), mask, faces) : clear;
}

/** A photo on its way through the wishes of a sentence. */
export class Changes {
  /** Why some of it couldn't be done. */
  readonly refusals: Refusal[] = [];
  /** How many changes were made. */
  done = 0;
  /** Says that somebody smiles already, who should. */
  fulfilled: Refusal | undefined;
  /**
   * Its list of edits isn't fixed: #changePlace may add to it for #changeLight.
   */
  readonly #reading: EditReading;
  /** The colours that the background is to have. */
  readonly #grounds: EditReading['paints'];
  /**
   * Decided by the words alone, so it holds even where the move is refused; #hasMoved tells
   * whether the pass for the place changed something.
   */
  readonly #isElsewhere: boolean;
  /** What keeps its colours while all else loses them. Without a part it's people. */
  readonly #spared: Part[] | undefined;
  #hasMoved = false;

  constructor(
    private readonly brief: Brief,
    private readonly words: string,
    private people: People,
    /** Whether it is of somebody or something that can be cut out. */
    private readonly hasSubject: boolean,
  ) {
    const reading = readEdit(words);
    const sparing = reading.edits.includes('colorless')
      ? piecesOf(words).filter((piece) => isSparing.test(piece.words))
      : [];
    const spared = sparing.flatMap((piece) => readEdit(piece.words).parts);
    // An empty list differs from undefined here: something is to be spared, but no part was named,
    // and then #meantArea keeps the people.
    this.#spared = sparing.length ? spared : undefined;
    // "Except the red dress": it is red already.
    const paints = reading.paints.filter(({ part }) => !part || !spared.includes(part));
    this.#reading = { ...reading, paints };
    const { place, edits, parts, things: said } = reading;
    const isGround = parts.includes('background');
    // The filter makes a new list, so the white added below for a removed background doesn't get
    // among the paints of the reading.
    this.#grounds = paints.filter(({ part }) => part === 'background');
    if (isGround && edits.includes('without')) this.#grounds.push({ part: 'background', color: 'white' });
    // A studio counts as another place only where somebody can be cut out and no background colour
    // is wished. Without a subject the word leads to better light in #changeLight instead.
    const isInStudio = edits.includes('studio') && hasSubject && !this.#grounds.length;
    this.#isElsewhere = place !== undefined || said.some(isSight) || (isGround && said.length > 0) || isInStudio;
  }

  async follow(): Promise<People> {
    await this.#changePeople();
    const done = this.done;
    await this.#changePlace();
    // Compared with the count from before the pass, since refused attempts don't raise it.
    this.#hasMoved = this.done > done;
    await this.#changeLight();
    return this.people;
  }

  async #attempt(work: () => Promise<Photo | People> | Photo): Promise<void> {
    try {
      // The call stands inside the try, so work that throws at once, as #underSky does, is caught
      // like work that rejects later.
      const made = await work();
      // A bare photo keeps the old mask and faces, so such work must leave size and people where
      // they were. Work that moves people has to return all three.
      this.people = 'photo' in made ? made : { ...this.people, photo: made };
      this.done++;
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      // What is so already stands in nobody's way.
      if (error.reason === 'There is a smile in this photo already.') this.fulfilled = error;
      else this.refusals.push(error);
    }
  }

  async #changePeople(): Promise<void> {
    const { paints, edits, parts } = this.#reading;
    const { photo: user } = this.brief;
    // Results of the tools below are brought back to this size, as mask and faces are counted in
    // its pixels.
    const { width, height } = this.people.photo;
    // The face is looked for inside the attempt, so a refusal from there is collected like one
    // from the work itself.
    const onFace = (work: (photo: Photo, face: Face) => Promise<Photo>) =>
      this.#attempt(async () => work(this.people.photo, await faceIn(user, longest)));

    if (edits.includes('slimmer')) {
      const slimmer = { ...this.brief, mode: 'Waist', modeStrength: 'Medium' };
      await this.#attempt(async () => resize(await bodyContour(slimmer), width, height));
    }
    // The first match in the table wins: with both "serious" and "smile" among the edits, the look
    // is Serious.
    const look = looks.find(([edit]) => edits.includes(edit))?.[1];
    if (look)
      await this.#attempt(async () => resize(await expression({ ...this.brief, expression: look }), width, height));
    if (edits.includes('longer'))
      await this.#attempt(async () => resize(await hair({ ...this.brief, template: longHair }), width, height));
    // Skin with a colour gets another tone; skin named without one is smoothed.
    const skin = paints.find(({ part }) => part === 'skin');
    if (skin) {
      // Colours after the third share the last tone: an index of 4 gives 2.
      const tone = Math.min(2, skinColors.indexOf(skin.color));
      await this.#attempt(() => inTone(this.people.photo, this.people.mask, this.people.faces, tone));
    } else if (parts.includes('skin')) await onFace(smoothed);
    if (parts.includes('teeth')) await onFace(withWhiteTeeth);
    if (edits.includes('makeup')) await onFace(madeUp);
    for (const { part, color } of paints)
      if (part && isColorable(part)) await this.#attempt(() => colored(user, this.people.photo, part, color, longest));
  }

  async #changePlace(): Promise<void> {
    const { paints, hour, season, weather, edits, parts, things: said } = this.#reading;
    const { variant } = this.brief;
    const [isTime, isGround] = [Boolean(hour ?? season ?? weather), parts.includes('background')];
    // A background named with no other edit asks for a different one, and "better" alone doesn't
    // change that. With "blur" among the edits this is false, so the background stays and is
    // blurred later.
    const isOther = isGround && !isTime && edits.every((edit) => edit === 'better');
    if (edits.includes('neon') && this.people.faces.length && !this.#isElsewhere && !isGround)
      return this.#attempt(() => before(this.brief.photo, this.people, neonCity, readEdit(neonCity), variant));
    if (this.#isElsewhere || isOther || this.#grounds.length) {
      // Only colours meant for the background go along. Returning here also skips the steps for
      // sky, walls and time below.
      const reading = { ...this.#reading, paints: this.#grounds };
      return this.#attempt(() =>
        this.hasSubject ? before(this.brief.photo, this.people, this.words, reading, variant) : this.#underSky(),
      );
    }
    const ofSky = paints.find(({ part }) => part === 'sky')?.color;
    const isSky = parts.includes('sky') && (!ofSky || ofSky in hourOfSky) && !said.some(isUnseen);
    if (parts.includes('sky') && !isSky) this.refusals.push(new Refusal('Not possible yet:', this.words));
    for (const { part, color } of paints)
      if (part === 'wall') await this.#attempt(() => paintedWall(this.people, color));
    // A pink sky gives dawn. Without a colour it's dusk for a cinematic look, else day. An hour
    // that was said outright goes before this one in the next line.
    const skyHour = isSky ? ((ofSky && hourOfSky[ofSky]) ?? (edits.includes('cinematic') ? 'dusk' : 'day')) : undefined;
    if (isTime || isSky) await this.#attempt(() => this.#atTime({ ...this.#reading, hour: hour ?? skyHour }));
    // This adds to the list that #changeLight loops over later, so the place has to be done before
    // the light.
    if (hour === 'day' || weather === 'clear') edits.push('brighter');
  }

  /** By night or in the snow people stand where that is seen. Who can't be cut out needs a sky of their own for it. */
  async #atTime(reading: EditReading): Promise<Photo | People> {
    const place = await seasonable(this.people, reading);
    if (!place) return inTime(this.people, reading);
    // Over a photo it would be a grey veil.
    const isFog = reading.weather === 'fog';
    if (this.hasSubject)
      try {
        const { photo, variant } = this.brief;
        const said = readEdit(place);
        // The await is needed: without it a refusal would pass by the catch below. The hour of the
        // sentence goes before the one that the place's own words bring.
        return await before(photo, this.people, place, { ...said, hour: reading.hour ?? said.hour }, variant);
      } catch (error) {
        // Some flakes alone are no winter.
        const isMissing = isFog || (reading.season && !isLeafy(this.people));
        // Other refusals fall through to the same wish done on the photo as it is.
        if (!(error instanceof Refusal) || isMissing) throw error;
      }
    if (isFog) throw new Refusal('Choose a photo with a person in it.');
    if (reading.hour && !(await skyBehind(this.people))) throw new Refusal('Choose a photo with sky in it.');
    return inTime(this.people, reading);
  }

  /** A landscape can't go elsewhere, but another sky can lie over it. */
  #underSky(): Promise<Photo> {
    const { edits, things: said } = this.#reading;
    const { photo } = this.people;
    if (edits.includes('aloft') || said.some(({ name }) => name === 'aurora'))
      return takeTo(photo, skyward(sceneOf(this.words, this.#reading, this.brief.variant)), true);
    throw new Refusal('Choose a photo with a person in it.');
  }

  async #changeLight(): Promise<void> {
    const { paints, edits, styles, added } = this.#reading;
    // In another place flowers grow already.
    const worn = this.#isElsewhere ? added.filter((name) => isHat(name) || motifOf(name)?.worn) : added;
    if (worn.length) await this.#attempt(() => adorned(this.people, this.words, worn, this.brief.variant));
    // Whoever was set before something else stands in good light already.
    const isMoved = this.#isElsewhere || this.#grounds.length > 0;
    if (!isMoved && (edits.includes('better') || edits.includes('studio')))
      await this.#attempt(() => fresh(this.people));
    if (edits.includes('blur') && !this.#isElsewhere)
      await this.#attempt(() =>
        this.hasSubject ? outOfFocus(this.brief.photo, this.people) : blurredBehind(this.people.photo),
      );
    for (const { part, color } of paints)
      if (!part) await this.#attempt(() => toned(this.people.photo, shadesOf(color)));
    // Found once before the loop, so the edit below works on the same area that was read from the
    // words.
    const area = await this.#meantArea();
    for (const edit of edits) {
      const tone = tones[edit];
      const effect = effects[edit] ?? (tone && ((photo: Photo) => toned(photo, tone)));
      if (!effect) continue;
      // Read anew in each turn, so that effects add up instead of replacing each other.
      const { photo } = this.people;
      await this.#attempt(() => (area ? layOver(photo, effect(photo), area) : effect(photo)));
    }
    for (const style of styles)
      await this.#attempt(() =>
        styled(this.people, style, this.brief, { isElsewhere: this.#hasMoved, isUntouched: this.done === 0 }),
      );
  }

  /** Where a light or a tone is wanted: "a darker background" leaves people as they are. Nothing where it is for all. */
  async #meantArea(): Promise<Mask | undefined> {
    const { paints, edits, parts } = this.#reading;
    // With a second edit, a colour or another place it's unclear what a part belongs to, so the
    // effect goes over everything.
    const isAlone = edits.length === 1 && !paints.length && !this.#isElsewhere && !this.#grounds.length;
    if (!isAlone || !this.hasSubject) return undefined;
    const spared = this.#spared;
    const own = await this.#areaOf(parts.filter((part) => !spared?.includes(part)));
    if (own || !spared) return own;
    const kept = spared.length ? await this.#areaOf(spared) : this.people.mask;
    // Turned around, as the effect shows where the mask is high: a spared pixel of 0.9 takes only
    // 0.1 of it. If the spared part isn't found, the whole photo changes.
    return kept?.map((value) => 1 - value);
  }

  async #areaOf(parts: readonly Part[]): Promise<Mask | undefined> {
    if (parts.includes('background')) return this.people.mask.map((value) => 1 - value);
    // Only these two have masks here, and the first one named is taken; other parts, or a photo
    // without faces, give no area.
    const part = parts.find((one) => one === 'hair' || one === 'clothes');
    const { photo: user } = this.brief;
    return part && (await user.faces(longest)).length ? (await partsIn(user, longest))[part] : undefined;
  }
}
