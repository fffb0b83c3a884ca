import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face, Point } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import type { Photo } from '../../base/photo.ts';
import { seen as toned } from '../../base/seen.ts';
import { Refusal } from '../../refusal.ts';
import { colourAt } from '../bend.ts';
import type { Place } from './cut.ts';
import { isDrawn, skinOf, tallOf } from './face.ts';
import { gladnessOf } from './gladness.ts';
import { showsEyes, wearsGlasses } from './glasses.ts';
import { showsLips } from './lip-lines.ts';
import { arePursed, type Mouth, mouthOf } from './mouth.ts';
import { type Cover, movableIn } from './movable.ts';
import { partedLips } from './parted-lips.ts';
import { gapOf } from './parting.ts';
import { lids, type Mimic, pullsIn } from './pulls.ts';
import { withRelaxedLids } from './relaxed-lids.ts';
import { rubber, type Sides } from './rubber.ts';
import { smileLight } from './smile-light.ts';
import { mouthLight } from './teeth.ts';
import { type Spot, type Upright, upright } from './upright.ts';
import { withoutFolds } from './without-folds.ts';

/** Whether both eyes are at least so far open, and not behind hair. */
const areOpen = ({ points, back }: Upright, hairy: Cover, least: number) =>
  lids.every(({ upper, lower }) => {
    const ring = [...upper, ...lower].map((point) => points[point] as Spot);
    const [across, down] = [0, 1].map((axis) => ring.map((place) => place[axis] as number)) as [number[], number[]];
    const open = (Math.max(...down) - Math.min(...down)) / (Math.max(...across) - Math.min(...across));
    const hidden = ring.map(back).reduce((sum, [x, y]) => sum + hairy(x, y), 0);
    return open > least && hidden < ring.length * 0.3;
  });

/** Whether a head is seen so far from aside that one of its eyes lies behind the nose. */
function isProfile({ points }: Face): boolean {
  const [[x, y, z], [u, v, w]] = [points[33], points[263]] as [Point, Point];
  return Math.abs(w - z) > 0.9 * Math.hypot(u - x, v - y);
}

/** What never moves: the corners of the area, and what lies around the face. */
function anchorsOf(face: Face, { left, top, right, bottom }: Sides): Place[] {
  const [cx, cy] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2];
  const around = rings.oval
    .filter((_, place) => place % 3 === 0)
    .map((point): Place => {
      const [x, y] = face.points[point] as Place;
      return [cx + (x - cx) * 1.2, cy + (y - cy) * 1.2];
    });
  return [...[left, (left + right) / 2, right].flatMap((x) => [top, bottom].map((y): Place => [x, y])), ...around];
}

/** Gives a face another expression: skin, lips and lids move. Only what then shows in a mouth is drawn. */
export async function mimic(photo: Photo, face: Face, wanted: Mimic): Promise<Photo> {
  if (isProfile(face)) throw new Refusal('Choose a photo that shows the face from the front.');
  const drawn = await isDrawn(photo, face);
  const hasGlasses = !drawn && (await wearsGlasses(photo, face));
  const seen = upright(face);
  const mouth: Mouth = drawn
    ? { photo, face, parting: undefined, isClosed: false, by: wanted.by }
    : mouthOf(photo, face, seen, wanted);
  const { parting, isClosed } = mouth;
  const isSurprised = wanted.eyes > 1;
  const head = upright(mouth.face);
  // Lips that have met are less glad than the laugh was.
  const [laugh, glad] = [seen, head].map(gladnessOf) as [number, number];
  // Below a beard only cheeks and moustache tell a smile, behind glasses the eyes hardly do.
  const isHidden = !drawn && !showsLips(photo, face, toned(skinOf(photo, face), 0));
  // A laugh that ends is seen at once; farther down, its corners would be sad.
  const aim = isClosed ? Math.max(0, wanted.glad) : wanted.glad;
  // Lips that were about to kiss would be pulled out to the cheeks.
  const isKiss = !drawn && wanted.smiles && arePursed(seen);
  const much = isHidden ? 1.4 : isKiss ? 0.6 : hasGlasses && wanted.smiles ? 1.2 : 1;
  const by = clamp(aim - glad, ...mouth.by) * much;
  // Brows behind glasses stay, or the frames would bend with them: then only a mouth that changes much is seen to.
  if (hasGlasses && wanted.relaxed && !showsEyes(photo, face) && by > -0.7)
    throw new Refusal('Choose a photo without glasses.');
  if (hasGlasses && wanted.frown && !wanted.relaxed && !isClosed && glad < 0.35)
    throw new Refusal('This face looks serious already. Choose a photo with a smile.');
  if (hasGlasses && isSurprised && !drawn && !parting) throw new Refusal('Choose a photo without glasses.');
  const { movable, hairy } = drawn ? { movable: () => 1, hairy: () => 0 } : await movableIn(photo, face);
  // Below hair, brows that come together tear it.
  const needsOpen = isSurprised || wanted.relaxed || wanted.frown;
  if (needsOpen && !drawn && !hasGlasses && !areOpen(head, hairy, isSurprised || wanted.relaxed ? 0.13 : 0))
    throw new Refusal('Choose a photo that shows both eyes open.');
  const tall = tallOf(face);
  // Below a hat brows have no room to rise.
  const room = Math.min(
    ...[105, 334].map((point) => {
      const [x, y] = face.points[point] as Place;
      return movable(x, y - tall * 0.08);
    }),
  );
  // Where the mouth goes on laughing, eyes and brows alone tell surprise.
  const more = isSurprised && !parting ? 1.15 : 1;
  const own = {
    ...wanted,
    eyes: drawn && wanted.relaxed ? 0.7 : hasGlasses ? 1 : 1 + (wanted.eyes - 1) * more,
    brows: hasGlasses ? 0 : (wanted.brows ?? 0) * room * more,
    frown: hasGlasses ? 0 : (wanted.frown ?? 0),
    jaw: parting ? wanted.jaw : 0,
  };
  const usual = Math.max(arePursed(seen) ? 0.7 : 0, isClosed ? smooth(0.03, 0.13, gapOf(seen)) * 0.8 : 0);
  const pulls = pullsIn(head, own, { by, aim: glad + by, usual, kept: parting?.how.hasTeeth ? 0.15 : 0.65 });
  const exact = (parting ?? mouth).face.points;
  const places = new Map(
    pulls.map(({ point, from, to }): [number, Place] => {
      const [x, y] = exact[point] as Point;
      return [point, [x + to[0] - from[0], y + to[1] - from[1]]];
    }),
  );
  // Where the brows stay, the mouth alone tells surprise.
  const tallest = hasGlasses ? 1.25 : 1;
  const lips =
    parting &&
    partedLips(parting.face, places, { ...parting.how, tall: parting.how.tall * tallest }, mouthLight(photo, face));
  const light = by > 0 && !drawn ? smileLight(mouth.face, places, by) : undefined;
  const calmer = laugh - glad - by;
  const cheeks =
    calmer > 0.3 && !drawn ? await withoutFolds(mouth.photo, mouth.face, Math.min(1, calmer)) : mouth.photo;
  const base = wanted.relaxed && !drawn ? await withRelaxedLids(cheeks, mouth.face) : cheeks;
  const area: Sides = {
    left: face.left - tall * 0.2,
    top: face.top - tall * 0.2,
    right: face.right + tall * 0.2,
    bottom: face.bottom + tall * 0.25,
  };
  const bent = rubber(photo, [...pulls, ...anchorsOf(face, area).map((place) => ({ from: place, to: place }))], area);
  const { width, height } = photo;
  const [cos, sin] = [Math.cos(face.roll), Math.sin(face.roll)];
  const data = photo.data.slice();
  const [colour, shift] = [
    [0, 0, 0],
    [0, 0],
  ] as [number[], number[]];
  for (let y = Math.max(0, Math.ceil(area.top)); y < Math.min(height, area.bottom); y++)
    for (let x = Math.max(0, Math.ceil(area.left)); x < Math.min(width, area.right); x++) {
      const share = movable(x, y);
      if (share < 0.01) continue;
      const off = lips?.from(x, y) ?? 0;
      const [u, v] = [x - off * sin, y + off * cos];
      bent(u, v, shift);
      colourAt(base, u + (shift[0] as number) * share, v + (shift[1] as number) * share, colour);
      light?.(x, y, share, colour);
      lips?.paint(x, y, colour);
      data.set(colour, (y * width + x) * 3);
    }
  return { ...photo, data };
}
