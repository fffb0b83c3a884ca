import { smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import { see, side } from '../../base/parts.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { Refusal } from '../../refusal.ts';
import { colourAt, shareAt } from '../bend.ts';
import { withClosedEyes } from './closed-eyes.ts';
import { withClosedLips } from './closed-lips.ts';
import type { Place } from './cut.ts';
import { isClear, isDrawn, tallOf, turned } from './face.ts';
import { wearsGlasses } from './glasses.ts';
import { aroundTeeth } from './lip-lines.ts';
import { partedLips } from './parted-lips.ts';
import { gapOf, leastGap, partingOf } from './parting.ts';
import { lids, type Mimic, pullsIn } from './pulls.ts';
import { rubber } from './rubber.ts';
import { mouthLight } from './teeth.ts';
import { type Spot, type Upright, upright } from './upright.ts';

/** With more than that, a smile shows teeth that the mesh doesn't know well, and has folds that no closed mouth has. */
const smiles = 0.1;
/** Pixels of a face whose lips can be closed. */
const leastTall = 100;

/** How far aside somebody may look whose lips are pulled into a smile, or whose open ones close: of the far corner one sees little. */
const mostAside = 1;
/** And whose closed lips part. */
const mostParted = 1.15;

/** Of both lips. */
function thicknessOf({ points }: Upright): number {
  const [top, above, below, bottom] = [0, 13, 14, 17].map((at) => (points[at] as Spot)[1]) as [
    number,
    number,
    number,
    number,
  ];
  return bottom - below + above - top;
}

type Cover = (x: number, y: number) => number;

/** What of a head can move: skin and hair, but neither hats and glasses nor the wall beside it. And where hair is. */
async function looseIn(photo: Photo, { left, top, right, bottom }: Face): Promise<{ loose: Cover; hairy: Cover }> {
  const [x, y, wide] = [(left + right) / 2, (top + bottom) / 2, (bottom - top) * 1.8];
  const { kinds, person } = await see(photo, { x, y, width: wide, height: wide });
  const [hair, skin] = kinds;
  const soft = soften(
    person.map((value, at) => value * Math.min(1, (hair[at] as number) + (skin[at] as number))),
    side,
    side,
    6,
  ).map((value) => smooth(0.35, 0.95, value));
  const [fromX, fromY] = [x - wide / 2, y - wide / 2];
  const coverOf =
    (mask: Mask): Cover =>
    (u, v) =>
      shareAt(mask, side, ((u - fromX) / wide) * side, ((v - fromY) / wide) * side);
  return { loose: coverOf(soft), hairy: coverOf(hair) };
}

/** Whether lips are pursed for a kiss: pulled into a smile, they would be those of a fish. */
function arePursed(face: Upright): boolean {
  const at = (point: number) => face.points[point] as Spot;
  return thicknessOf(face) > (at(291)[0] - at(61)[0]) * 0.42;
}

/** Whether somebody smiles and shows it: a little more of that nobody would see. */
function smilesOpenly(face: Upright): boolean {
  const [left, right, upper, lower] = [61, 291, 13, 14].map((point) => (face.points[point] as Spot)[1]) as [
    number,
    number,
    number,
    number,
  ];
  const rise = (upper + lower - left - right) / 2;
  return gapOf(face) > leastGap && (rise > 0.033 || (rise > 0.01 && gapOf(face) > 2 * leastGap));
}

/** Whether both eyes are open, and not behind hair. */
const areOpen = ({ points, back }: Upright, hairy: Cover) =>
  lids.every(({ upper, lower }) => {
    const ring = [...upper, ...lower].map((point) => points[point] as Spot);
    const [across, down] = [0, 1].map((axis) => ring.map((place) => place[axis] as number)) as [number[], number[]];
    const open = (Math.max(...down) - Math.min(...down)) / (Math.max(...across) - Math.min(...across));
    const hidden = ring.map(back).reduce((sum, [x, y]) => sum + hairy(x, y), 0);
    return open > 0.2 && hidden < ring.length * 0.3;
  });

/** Gives a face another expression: skin, lips and lids move. Only what then shows in a mouth is drawn. */
export async function mimic(photo: Photo, face: Face, wanted: Mimic): Promise<Photo> {
  const drawn = await isDrawn(photo, face);
  const hasGlasses = !drawn && (await wearsGlasses(photo, face));
  const seen = upright(face);
  if (wanted.lift && !drawn && smilesOpenly(seen)) throw new Refusal('There is a smile in this photo already.');
  if (wanted.lift && !drawn && arePursed(seen))
    throw new Refusal(
      gapOf(seen) > leastGap ? 'Choose a photo with the mouth closed.' : 'Choose a photo with relaxed lips.',
    );
  const isSurprised = (wanted.brows ?? 0) > 0;
  // They would bend with the brows behind them, and without eyes and brows only a mouth that opens is seen to change.
  if (hasGlasses && !wanted.laugh) throw new Refusal('Choose a photo without glasses.');
  const gap = gapOf(seen);
  // Drawn, in a blur or of a few pixels, closed lips are a scar.
  // Of a mouth that is seen from aside, the mesh guesses how far it is open.
  const isAside =
    (turned(face) > mostAside && (wanted.lift || (wanted.closed && gap > leastGap))) ||
    (turned(face) > mostParted && wanted.parted && gap < leastGap);
  if (isAside && !drawn) throw new Refusal('Choose a photo that shows the face from the front.');
  const parting = drawn ? undefined : partingOf(photo, face, seen, wanted);
  // Whoever shows no teeth smiles with closed lips.
  const closed = wanted.closed || (wanted.lift && !drawn && !parting);
  const closes = closed && gap > leastGap;
  const canClose = !drawn && gap < smiles && tallOf(face) > leastTall && (await isClear(photo, face));
  if (closes && !canClose) throw new Refusal('Choose a photo with the mouth closed.');
  // In a blur, a mouth that opens farther is a dark gap.
  if (isSurprised && !drawn && !canClose && (tallOf(face) < leastTall || !(await isClear(photo, face))))
    throw new Refusal('Choose a larger photo.');
  // Teeth pushed together are a grimace: who shows them stays as glad.
  const isGlad = isSurprised && gap > leastGap;
  // With still brows, somebody glad would only laugh a little more.
  if (isGlad && hasGlasses) throw new Refusal('Choose a photo without glasses.');
  const mouth = closed
    ? withClosedLips(photo, gap > smiles ? aroundTeeth(photo, face) : face)
    : { photo, face: parting?.face ?? face };
  const head = upright(mouth.face);
  const tall = face.bottom - face.top;
  const area = {
    left: face.left - tall * 0.2,
    top: face.top - tall * 0.2,
    right: face.right + tall * 0.2,
    bottom: face.bottom + tall * 0.25,
  };
  const corners = [area.left, (area.left + area.right) / 2, area.right].flatMap((x) =>
    [area.top, area.bottom].map((y): Place => [x, y]),
  );
  // Hats, and hair beside the face, stay.
  const [cx, cy] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2];
  const around = rings.oval
    .filter((_, place) => place % 3 === 0)
    .map((point): Place => {
      const [x, y] = face.points[point] as Place;
      return [cx + (x - cx) * 1.2, cy + (y - cy) * 1.2];
    });
  const { loose, hairy } = drawn ? { loose: () => 1, hairy: () => 0 } : await looseIn(photo, face);
  // Below hair, brows that come together tear it.
  if ((wanted.eyes > 1 || wanted.asleep || wanted.frown) && !drawn && !hasGlasses && !areOpen(head, hairy))
    throw new Refusal('Choose a photo that shows both eyes open.');
  // Below a hat brows have no room to rise.
  const room = Math.min(
    ...[105, 334].map((point) => {
      const [x, y] = face.points[point] as Place;
      return loose(x, y - tall * 0.08);
    }),
  );
  const own = {
    ...wanted,
    eyes: hasGlasses ? 1 : wanted.eyes,
    brows: isSurprised && hasGlasses ? 0 : (wanted.brows ?? 0) * room,
  };
  if (!parting) own.parted = undefined;
  if (drawn && wanted.asleep) own.eyes = 0.7;
  // Seen from aside, corners that fall are a hook; full lips pulled into a smile are a clown's.
  const isPouting = wanted.asleep && arePursed(seen);
  if (isGlad || isPouting || (wanted.frown && wanted.frown > 0 && turned(face) > 0.9))
    Object.assign(own, { smile: undefined, wide: [0, 1] });
  // A laugh stretches lips: relaxed, they are fuller.
  if (closes) own.lips = 1 + 2.5 * gap;
  const pulls = pullsIn(head, own);
  const places = new Map(pulls.map(({ point, to }) => [point, to]));
  const lips = parting && partedLips(parting.face, places, parting.how, mouthLight(photo, face));
  const base = wanted.asleep && !drawn ? await withClosedEyes(mouth.photo, mouth.face) : mouth.photo;
  const bent = rubber(photo, [...pulls, ...[...corners, ...around].map((place) => ({ from: place, to: place }))], area);
  const { width, height } = photo;
  const [cos, sin] = [Math.cos(face.roll), Math.sin(face.roll)];
  const data = photo.data.slice();
  const [colour, shift] = [
    [0, 0, 0],
    [0, 0],
  ] as [number[], number[]];
  for (let y = Math.max(0, Math.ceil(area.top)); y < Math.min(height, area.bottom); y++)
    for (let x = Math.max(0, Math.ceil(area.left)); x < Math.min(width, area.right); x++) {
      const by = loose(x, y);
      if (by < 0.01) continue;
      const off = lips?.from(x, y) ?? 0;
      const [u, v] = [x - off * sin, y + off * cos];
      bent(u, v, shift);
      colourAt(base, u + (shift[0] as number) * by, v + (shift[1] as number) * by, colour);
      lips?.paint(x, y, colour);
      data.set(colour, (y * width + x) * 3);
    }
  return { ...photo, data };
}
