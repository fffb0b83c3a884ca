import { smooth } from '../../art/kit/color.ts';
import { finish } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { findFaces } from '../base/faces.ts';
import { fromArt, type Photo, toArt } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import type { Box } from '../base/things.ts';
import { boxOf, closestStanding, cutSides, isOnFeet, laid, type People } from '../places/frame.ts';
import { cutOut, somebodyAt, type Turn } from '../places/in-place.ts';
import { type Scene, setBefore } from '../places/set-before.ts';
import { inView, viewed } from '../places/views.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { needCloseness } from './company.ts';

/** The view with all digits has four in a row and three rows. */
const [columns, rows] = [4, 3];
/** How wide a digit's piece of it is, in its heights, and how close digits stand. */
const [wide, apart] = [rows / columns, 0.68];

/** Where a number stands at the lower edge, as large as faces allow. */
function spotFor(figures: number, { width, height }: Size, faces: readonly Box[]) {
  const most = Math.min(height * 0.3, (width * 0.8) / (apart * figures + 0.1));
  const foot = height * 0.985;
  for (const share of [1, 0.85, 0.7, 0.55]) {
    const tall = most * share;
    const half = ((figures - 1) * apart + wide) * tall * 0.5;
    for (const x of [width / 2, width * 0.97 - half, width * 0.03 + half]) {
      const isFree = faces.every(
        ({ left, right, bottom }) => bottom < foot - tall || right < x - half || left > x + half,
      );
      if (isFree) return { x, tall, foot };
    }
  }
  return { x: width / 2, tall: most * 0.4, foot };
}

/** Balloons of golden foil tell how old somebody is. */
async function withAge(photo: Photo, age: number): Promise<Photo> {
  const figures = [...String(age)].map(Number);
  const { x, tall, foot } = spotFor(figures.length, photo, await findFaces(photo));
  const side = Math.round(tall * rows);
  const [foil, cover] = (await Promise.all(
    ['foil-digits', 'foil-digits-cover'].map((view) => viewed({ view }, { width: side, height: side }, false)),
  )) as [Awaited<ReturnType<typeof viewed>>, Awaited<ReturnType<typeof viewed>>];
  const gold = finish(foil, { bloom: 0, vignette: 0, grain: 0, exposure: 1.35 });
  const { width, height } = photo;
  const balloons = new Picture(width, height);
  for (const [place, figure] of figures.entries()) {
    const left = Math.round(x + ((place - (figures.length - 1) / 2) * apart - wide / 2) * tall);
    const [column, row] = [
      Math.round((figure % columns) * tall * wide),
      Math.round(Math.floor(figure / columns) * tall),
    ];
    for (let v = 0; v < Math.floor(tall); v++)
      for (let u = Math.max(0, -left); u < Math.min(Math.floor(tall * wide), width - left); u++) {
        const [at, to] = [((row + v) * side + column + u) * 4, ((Math.round(foot - tall) + v) * width + left + u) * 4];
        const share = smooth(0.1, 0.5, cover.data[at] as number);
        if (share <= (balloons.data[to + 3] as number)) continue;
        for (let part = 0; part < 3; part++) balloons.data[to + part] = (gold.data[at + part] as number) * share;
        balloons.data[to + 3] = share;
      }
  }
  const shadow = new Picture(width, height);
  const soft = soften(balloons.coverage(), width, height, tall / 14);
  const down = Math.round(tall / 30) * width;
  for (let at = down; at < soft.length; at++) shadow.data[at * 4 + 3] = 0.5 * (soft[at - down] as number);
  return fromArt(toArt(photo).over(shadow).over(balloons));
}

const sceneOf = ({ turn }: Pick<Turn, 'turn'>): Scene => ({ ...inView(`party-balloons-${turn + 1}`), frame: 0.29 });

const party = somebodyAt(sceneOf);

/** Whoever is seen down to the feet is taken from closer by: on a narrow strip of floor they seem to hover. */
async function fromNearBy(people: People, { width, height }: Size): Promise<People | undefined> {
  const { faces, photo } = people;
  if (!faces.length || !isOnFeet(people)) return;
  const heights = faces.map(({ top, bottom }) => bottom - top);
  const tall = Math.max(...heights);
  if (Math.min(...heights) < tall * 0.8) {
    if (cutSides(people.mask, photo).bottom) return;
    // There is no floor for those who stand farther back.
    throw new Refusal('Choose a close photo that shows the face from the front.');
  }
  const top = Math.min(...faces.map((face) => face.top)) - tall;
  const [left, right] = [Math.min(...faces.map((face) => face.left)), Math.max(...faces.map((face) => face.right))];
  const scale = height / (5.4 * tall);
  if (scale > closestStanding * Math.max(width / photo.width, height / photo.height)) return;
  const isWhole = boxOf(people).bottom < top + height / scale;
  if (isWhole || (right - left + 1.6 * tall) * scale > width) return;
  return laid(people, { width, height }, { scale, x: width / 2 - ((left + right) / 2) * scale, y: -top * scale });
}

/** Somebody before an arch of balloons, and the years that they turn, if that is known. */
export const birthday: Recipe = async (brief) => {
  const { photo, size, strength, variant, age } = brief;
  const people = strength < 0.5 ? undefined : await cutOut(photo);
  needCloseness(people?.faces ?? []);
  const near = people && (await fromNearBy(people, size ?? people.photo));
  const made = near ? await setBefore(near, sceneOf({ turn: variant % 4 })) : await party(brief);
  return age ? withAge(made, age) : made;
};
