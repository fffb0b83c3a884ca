/*
 * Decides where flowers go in the hair of each face and has them laid onto a copy of the photo.
 * `withFlowers` passes over small faces and those with little hair, then asks for a wreath along
 * the hairline or a cluster beside the face. Both give stems in painting order, with places in
 * pixels, and each stem is grown and laid in turn. The hair mask has one value for each pixel of
 * the photo and decides about all of this.
 */
import { clamp } from '../../../art/kit/color.ts';
import { seeded } from '../../../art/kit/random.ts';
import type { Face, Point } from '../../base/faces.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import type { Seen } from '../../base/seen.ts';
import { Refusal } from '../../refusal.ts';
import { turned } from '../../tools/faces/face.ts';
import { grown, type Plant } from './blossoms.ts';
import { type Bunch, bunches, inColour, lay, lightOn, type Stem, type Style, white } from './bouquet.ts';

/** How far a head may be turned: on a side of it, half a wreath would hang beside the hair. */
const mostForWreath = 0.8;

/** From one temple over the forehead to the other. */
const hairline = [21, 54, 103, 67, 109, 10, 338, 297, 332, 284, 251];

/**
 * Measured flat in the photo, so it shrinks as a head turns aside.
 */
const widthOf = ({ points }: Face) => {
  const [a, b] = [points[234], points[454]] as [Point, Point];
  return Math.hypot(a[0] - b[0], a[1] - b[1]);
};

/** The way up, as a head holds itself. */
function upOf({ points }: Face): [number, number] {
  // Rows count downwards, so an upright head gives about [0, -1].
  const [chin, brow] = [points[152], points[10]] as [Point, Point];
  const far = Math.hypot(brow[0] - chin[0], brow[1] - chin[1]) || 1;
  return [(brow[0] - chin[0]) / far, (brow[1] - chin[1]) / far];
}

/** Flowers all the way from one temple to the other, with the largest on one side. */
function wreath(face: Face, line: number, bunch: Bunch, turn: number): Stem[] {
  // Each call moves the row of random numbers on, so a changed order of calls changes all that
  // follows.
  const random = seeded(turn * 13 + 5);
  // On a half turned head the temples are close together in the photo, so the height of the face
  // sets a least width.
  const wide = Math.max(widthOf(face), (face.bottom - face.top) * 0.62);
  const [ux, uy] = upOf(face);
  const place = (share: number, up: number) => {
    // Eleven points make ten stretches. Stopping at 0.999 keeps the point after the last stretch
    // from being asked for; a share of 0.5 falls on the middle point.
    const along = clamp(share, 0, 0.999) * (hairline.length - 1);
    const [a, b] = [hairline[Math.floor(along)], hairline[Math.floor(along) + 1]].map(
      (at) => face.points[at as number] as Point,
    ) as [Point, Point];
    const part = along % 1;
    // Around the sides of a head a wreath goes on a little beyond the face.
    const beside = (share - 0.5) * 2;
    // Cubed, this is next to nothing over the forehead and reaches a tenth of the width at either
    // end, with its sign telling the side.
    const out = wide * 0.1 * beside ** 3;
    return {
      x: a[0] + (b[0] - a[0]) * part + ux * up * wide - uy * out,
      y: a[1] + (b[1] - a[1]) * part + uy * up * wide + ux * out,
    };
  };
  const stem = (plant: Plant, colour: Seen, share: number, up: number, across: number): Stem => {
    const beside = Math.sin((share - 0.5) * 2.2);
    // Given as the head sees it; the lines below turn it into the directions of the photo, so
    // flowers tilt along with a tilted head.
    const [right, down] = [beside * 0.75, -0.3 + 0.25 * Math.abs(beside)];
    return {
      ...{ plant, colour, across: across * wide, spin: random() * 6.3 },
      ...place(share, up),
      right: right * -uy - down * ux,
      down: right * ux - down * uy,
    };
  };
  const peak = turn % 2 ? 0.7 : 0.3;
  const count = 9;
  const large = Array.from({ length: count }, (_, at) => {
    const share = (at + 0.5 + (random() - 0.5) * 0.3) / count;
    // Flowers swell around the peak: 0.33 of the width there, 0.25 at a distance of 0.22, and near
    // 0.2 far off, before the random part.
    const size = 0.2 + 0.13 * Math.exp(-(((share - peak) / 0.22) ** 2)) + 0.05 * random();
    // Steps of 2 in a row of 3 never give the same kind twice running: with a turn of 0 it goes 0,
    // 2, 1, 0.
    const kind = (at * 2 + turn) % 3;
    return stem(bunch.plants[kind] as Plant, bunch.colours[kind] as Seen, share, line + 0.05 * random(), size);
  });
  const leaves = Array.from({ length: 16 }, (_, at) => {
    const share = (at + 0.5) / 16;
    const one = stem('leaf', white, share, line + (at % 2 ? 0.13 : -0.04), 0.22 + 0.08 * random());
    // Leaves point away from the wreath, and along it.
    const way = Math.atan2(uy, ux) + (at % 2 ? 0 : Math.PI) + (share < 0.5 ? -0.9 : 0.9) * (at % 2 ? 1 : -1);
    return { ...one, spin: way + Math.PI / 2 };
  });
  const small = Array.from({ length: 12 }, (_, at) =>
    stem('bud', bunch.small, (at + random()) / 12, line - 0.05 + 0.17 * random(), 0.07 + 0.04 * random()),
  );
  // What comes last lies on top. Leaves go below everything, the largest flower over the smaller
  // ones, and the buds of the second half over the flowers.
  return [...leaves, ...small.slice(0, 6), ...large.sort((a, b) => a.across - b.across), ...small.slice(6)];
}

/** A few flowers together, around one place. */
function cluster(x: number, y: number, wide: number, beside: number, bunch: Bunch, turn: number): Stem[] {
  const random = seeded(turn * 7 + 11);
  const at = (plant: Plant, colour: Seen, angle: number, far: number, across: number): Stem => ({
    ...{ plant, colour, across: across * wide },
    x: x + Math.cos(angle) * far * wide,
    y: y + Math.sin(angle) * far * wide,
    right: beside * 0.45 + Math.cos(angle) * 0.3,
    down: -0.1 + Math.sin(angle) * 0.3,
    spin: plant === 'leaf' ? angle + Math.PI / 2 : random() * 6.3,
  });
  // Turns the whole cluster by a random angle. Leaves, buds and flowers each go once around from
  // here: 7 steps of 0.9, 5 of 1.26 and 3 of 2.1 are all 6.3.
  const start = random() * 6.3;
  const leaves = Array.from({ length: 7 }, (_, index) =>
    at('leaf', white, start + index * 0.9, 0.27, 0.22 + 0.08 * random()),
  );
  const small = Array.from({ length: 5 }, (_, index) =>
    at('bud', bunch.small, start + 0.4 + index * 1.26, 0.27, 0.08 + 0.05 * random()),
  );
  const large = [0, 1, 2].map((index) =>
    at(
      bunch.plants[index] as Plant,
      bunch.colours[index] as Seen,
      start + index * 2.1,
      0.14,
      [0.36, 0.28, 0.23][index] as number,
    ),
  );
  // Reversed, so that the first and largest flower is painted last.
  return [...leaves, ...small, ...large.reverse()];
}

/** How far above a face its hair begins, in widths of the face; nothing where a wreath would lie on a hat or a bare head. */
const hairlineOf = (face: Face, hair: Mask, photo: Photo) =>
  [0.13, 0.2, 0.27, 0.34].find((up) => shareOfHair(face, hair, photo, up + 0.03) > 0.45);

function shareOfHair(face: Face, hair: Mask, { width, height }: Photo, high: number): number {
  const [ux, uy] = upOf(face);
  const up = widthOf(face) * high;
  const found = hairline.map((at) => {
    const [px, py] = face.points[at] as Point;
    const [x, y] = [Math.round(px + ux * up), Math.round(py + uy * up)];
    // Places outside the photo count as bare, so a head cut off at the top gets no wreath. Five of
    // eleven points fully in hair make 0.4545, just over the 0.45 that `hairlineOf` asks for.
    return x < 0 || y < 0 || x >= width || y >= height ? 0 : (hair[y * width + x] as number);
  });
  return found.reduce((sum, one) => sum + one, 0) / found.length;
}

/**
 * Puts flowers into everybody's hair: a wreath, or some of them beside the face where a hat or a turned head leaves no place for
 * one.
 */
export function withFlowers(
  photo: Photo,
  faces: readonly Face[],
  hair: Mask,
  { turn, colour, isGrey = false, isWreath = false }: Style & { isWreath?: boolean },
): Photo {
  const bunch = inColour(bunches[turn % 4] as Bunch, colour);
  const made = { ...photo, data: photo.data.slice() };
  // Gives every flower a number of its own for `grown`, and tells at the end whether there was
  // any.
  let count = 0;
  const tallest = Math.max(0, ...faces.map(({ top, bottom }) => bottom - top));
  for (const [index, face] of faces.entries()) {
    const wide = widthOf(face);
    // Leaves out people far behind the tallest face.
    if (face.bottom - face.top < tallest * 0.4) continue;
    // For a face 100 pixels wide this asks for 3000 pixels of hair.
    if (hairAround(face, hair, photo) < wide * wide * 0.3) continue;
    const line = turned(face) < mostForWreath ? hairlineOf(face, hair, photo) : undefined;
    const stems =
      line !== undefined && (isWreath || turn % 2 === 0)
        ? wreath(face, line, bunch, turn + index)
        : besideFace(hair, photo, face, bunch, turn + index).filter((stem) => !isBeforeFace(face, stem));
    // Read from the untouched photo, so flowers already laid on the copy don't change the light.
    const lit = lightOn(photo, face);
    for (const stem of stems) {
      // `lay` mirrors a flower if light comes from the right, so it is turned the other way first
      // and comes out as planned.
      const right = lit.isFromRight ? -stem.right : stem.right;
      const spin = lit.isFromRight ? -stem.spin : stem.spin;
      // Shares become angles. Stopping at 0.9 keeps a flower within about 64 degrees of facing the
      // viewer.
      const pose = { right: Math.asin(clamp(right, -0.9, 0.9)), down: Math.asin(clamp(stem.down, -0.9, 0.9)), spin };
      count++;
      lay(made, grown(stem.plant, stem.colour, stem.across, pose, count), stem, lit, isGrey);
    }
  }
  // Reached as well if there are no faces, or if all of their stems fell away.
  if (!count) throw new Refusal('Choose a photo that shows more hair.');
  return made;
}

/** How much hair is near a face, in pixels. */
function hairAround({ left, right, top, bottom }: Face, hair: Mask, { width, height }: Photo): number {
  const [wide, tall] = [right - left, bottom - top];
  let sum = 0;
  for (let y = Math.max(0, Math.round(top - tall * 0.7)); y < Math.min(height, bottom + tall); y++)
    for (let x = Math.max(0, Math.round(left - wide)); x < Math.min(width, right + wide); x++)
      sum += hair[y * width + x] as number;
  return sum;
}

function isBeforeFace({ left, right, top, bottom }: Face, { x, y, across }: Stem): boolean {
  // The ellipse of the face, widened by 0.3 of the flower. As half a flower is 0.5, petals may
  // reach over the edge of a face, but not its middle.
  const [wide, high] = [(right - left) / 2 + across * 0.3, (bottom - top) / 2 + across * 0.3];
  return Math.hypot((x - (left + right) / 2) / wide, (y - (top + bottom) / 2) / high) < 1;
}

/** Above an ear, on the side where there is more hair. */
function besideFace(hair: Mask, { width, height }: Photo, face: Face, bunch: Bunch, turn: number): Stem[] {
  const wide = widthOf(face);
  // Blurred, so a place scores by the hair around it and not by a single pixel.
  const inside = soften(hair, width, height, wide * 0.16);
  const middle = (face.left + face.right) / 2;
  // A place has to beat 0.1 to count. An `x` of 0 means none was found, which no real place can
  // have, as those keep a distance from the left edge.
  let best = { score: 0.1, x: 0, y: 0 };
  const [ux, uy] = upOf(face);
  for (const [ear, way] of [
    [234, -1],
    [454, 1],
  ] as const)
    for (let up = -0.5; up <= 0.7; up += 0.1)
      for (let out = 0.05; out <= 0.65; out += 0.1) {
        const [px, py] = face.points[ear] as Point;
        const [x, y] = [px + (ux * up - uy * out * way) * wide, py + (uy * up + ux * out * way) * wide];
        if (x < wide * 0.2 || y < wide * 0.2 || x >= width - wide * 0.2 || y >= height) continue;
        // Full hair scores close to 1 a little above the ear, and about 0.59 at the lowest and
        // outermost place, so less hair in a better place can win.
        const score =
          (inside[Math.round(y) * width + Math.round(x)] as number) -
          0.35 * Math.abs(up - 0.45) -
          0.2 * Math.abs(out - 0.25);
        if (score > best.score) best = { score, x, y };
      }
  return best.x ? cluster(best.x, best.y, wide * 0.82, Math.sign(best.x - middle), bunch, turn) : [];
}
