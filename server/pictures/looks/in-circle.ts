import type { Face, Point } from '../base/faces.ts';
import type { Mask } from '../base/photo.ts';
import { covered } from '../places/covered.ts';
import { boxOf, closest, cutSides, isOnFeet, laid, type People, type Spot } from '../places/frame.ts';
import { reachingOut, type Side } from '../places/stretched.ts';

/** Something that has to be seen, and how far from the middle of the circle it may be, in radii. */
type Place = readonly [x: number, y: number, most: number];

/** What holds for heads, and for the rest of whole figures. */
const [headsWithin, within] = [0.83, 0.93];
/** How far down the middle of all is, as a share of the circle's height. */
const middle = 0.42;
/** How far from the rim somebody may end, in radii. */
const nearRim = 0.08;
/** The tallest that a face becomes, as a share of the circle's height. */
const tallest = 0.36;

const aroundHead = ({ left, right, top, bottom }: Face): Place[] => {
  const tall = bottom - top;
  return [
    [(left + right) / 2, top - tall * 0.45, headsWithin],
    [left - tall * 0.25, top, headsWithin],
    [right + tall * 0.25, top, headsWithin],
    [left - tall * 0.2, bottom, headsWithin],
    [right + tall * 0.2, bottom, headsWithin],
  ];
};

/** Outermost places of an outline, down to a share of its height. */
function rimOf(people: People, share: number): Place[] {
  const { width } = people.photo;
  const { top, bottom } = boxOf(people);
  return Array.from({ length: 9 }, (_, step) => {
    const y = Math.round(top + ((bottom - top) * share * step) / 8);
    const row = people.mask.subarray(y * width, (y + 1) * width);
    const isIn = (cover: number) => cover > 0.5;
    return row.some(isIn) ? [row.findIndex(isIn), row.findLastIndex(isIn)].map((x): Place => [x, y, within]) : [];
  }).flat();
}

/** The heads that a side of the photo slices off: they may only end at the rim, as behind a window. */
function slicedOf({ faces, photo: { width } }: People): { left: Face[]; right: Face[]; whole: Face[] } {
  const room = ({ top, bottom }: Face) => (bottom - top) * 0.08;
  const left = faces.filter((face) => face.left < room(face));
  const right = faces.filter((face) => face.right > width - room(face));
  return { left, right, whole: faces.filter((face) => !left.includes(face) && !right.includes(face)) };
}

/** What has to be seen of people: their heads, or all of whole figures. */
function seenOf(people: People): Place[] {
  const heads = people.faces.flatMap(aroundHead);
  if (cutSides(people.mask, people.photo).bottom) return heads.length ? heads : rimOf(people, 0.5);
  return isOnFeet(people) ? [...heads, ...rimOf(people, 0.9)] : heads;
}

/** How far a side of the photo would have to be moved so that nobody ends within the circle. */
function missingAt({ mask, photo: { width, height } }: People, column: number, radius: number, floor: number) {
  const rows: number[] = [];
  for (let y = 0; y < height; y += 4) if ((mask[y * width + column] as number) > 0.5) rows.push(y);
  return ({ scale, x, y }: Spot) => {
    const far = Math.abs(x + column * scale - radius);
    let most = 0;
    for (const row of rows) {
      const down = row * scale + y - radius;
      if (down + radius < floor && -down < radius)
        most = Math.max(most, Math.sqrt(radius * radius - down * down) - far);
    }
    return most;
  };
}

/**
 * People in a circle that is hidden below a share of its height: as large as they can be with all heads well within it. Who ends in the
 * photo ends behind what hides the circle, or beyond its rim. With `shown`, more of the photo comes along.
 */
export async function inCircle(people: People, side: number, hidden: number, closer = 1, shown: Mask = people.mask) {
  const { photo, faces } = people;
  const { width, height } = photo;
  // A pet's head that the photo cuts off above fills the circle, as it filled the photo.
  if (!faces.length && cutSides(people.mask, photo).top)
    return covered({ ...people, mask: shown }, { width: side, height: side });
  const [radius, floor] = [side / 2, side * hidden];
  const { bottom } = boxOf(people);
  const face = Math.max(1, ...faces.map((one) => one.bottom - one.top));
  const chin = Math.min(bottom, Math.max(0, ...faces.map((one) => one.bottom + (one.bottom - one.top) * 0.75)));
  // Whoever brings the ground along stands on it.
  const lowest = shown === people.mask || cutSides(people.mask, photo).bottom ? bottom : height;
  const [toLeft, toRight] = [missingAt(people, 1, radius, floor), missingAt(people, width - 2, radius, floor)];

  const spotOf = (places: readonly Place[], endsAtRim: (spot: Spot) => boolean): Spot | undefined => {
    const middleOf = (all: number[]) => (Math.min(...all) + Math.max(...all)) / 2;
    const [x, y] = [middleOf(places.map(([x]) => x)), middleOf(places.map(([, y]) => y))];
    const isSeen = (spot: Spot) =>
      chin * spot.scale + spot.y < floor + 1 &&
      places.every(
        (at) => Math.hypot(at[0] * spot.scale + spot.x - radius, at[1] * spot.scale + spot.y - radius) < radius * at[2],
      ) &&
      endsAtRim(spot);
    let scale = Math.min(closest * Math.max(side / width, side / height), (side * tallest * closer) / face);
    for (; scale > 0.02; scale *= 0.96) {
      let [best, least]: [Spot | undefined, number] = [undefined, Number.POSITIVE_INFINITY];
      for (let u = 0.2; u <= 0.8; u += 0.03)
        for (let v = 0.1; v <= 0.8; v += 0.03) {
          const spot = { scale, x: side * u - x * scale, y: Math.max(floor - lowest * scale, side * v - y * scale) };
          const cost = toLeft(spot) + toRight(spot) + side * (Math.abs(u - 0.5) + Math.abs(v - middle));
          if (cost < least && isSeen(spot)) [best, least] = [spot, cost];
        }
      if (best) return best;
    }
    return;
  };
  const { left: leftOnes, right: rightOnes, whole } = slicedOf(people);
  const endsAtRim = (spot: Spot) =>
    (!leftOnes.length || toLeft(spot) < radius * nearRim) && (!rightOnes.length || toRight(spot) < radius * nearRim);
  const heads = whole.length < faces.length ? whole.flatMap(aroundHead) : [];
  const noses = [...leftOnes, ...rightOnes].map(
    ({ points }): Place => [(points[1] as Point)[0], (points[1] as Point)[1], 0.97],
  );
  const spot =
    (heads.length ? (spotOf([...heads, ...noses], endsAtRim) ?? spotOf(heads, endsAtRim)) : undefined) ??
    spotOf(seenOf(people), () => true);
  if (!spot) throw new Error('Nobody fits into the circle.');

  const there = await laid({ ...people, mask: shown }, { width: side, height: side }, spot);
  const room = face * spot.scale * 0.3;
  const [from, to] = [
    Math.min(radius, ...there.faces.map((one) => one.left - room)),
    Math.max(radius, ...there.faces.map((one) => one.right + room)),
  ];
  const [left, right] = [spot.x + 1, spot.x + width * spot.scale - 2];
  const sides: Side[] = [
    { edge: left, wanted: left - toLeft(spot) - 2, from: Math.max(left + 1, from) },
    { edge: right, wanted: right + toRight(spot) + 2, from: Math.min(right - 1, to) },
  ].filter(({ edge, wanted }) => Math.abs(wanted - edge) > 2.5);
  return sides.length ? reachingOut(there, sides) : there;
}
