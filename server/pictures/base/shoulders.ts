import type { Face } from './faces.ts';
import type { Mask, Photo } from './photo.ts';
import { pieces, soften } from './planes.ts';
import { apart, nearest, type Seen, seen, typical } from './seen.ts';

/** How unlike the clothes below it a piece of a shoulder may look. */
const alike = 0.15;

/** Where shoulders are: below a chin, not as far down as an arm leaves room beside the body. */
const isShoulder = (faces: readonly Face[], x: number, y: number) =>
  faces.some(({ left, right, top, bottom }) => {
    const tall = bottom - top;
    return y > bottom - tall * 0.1 && y < bottom + tall && Math.abs(x - (left + right) / 2) < tall * 1.5;
  });

/**
 * What is missing of shoulders: two nets take a shirt for a wall of the same colour, where the one that knows `person` and clothes
 * is sure.
 */
export function shouldersIn(people: Mask, person: Mask, photo: Photo, faces: readonly Face[]): Mask | undefined {
  const { data, width: w } = photo;
  const missing = Uint8Array.from(people, (value, at) =>
    Number(value < 0.8 && (person[at] as number) > 0.85 && isShoulder(faces, at % w, Math.floor(at / w))),
  );
  const large = pieces(missing, w).filter((piece) => piece.length >= people.length * 0.0003);
  if (!large.length) return undefined;
  const clothes: Seen[] = [];
  for (let at = 0; at < people.length; at++)
    if (Math.min(people[at] as number, person[at] as number) > 0.9 && isShoulder(faces, at % w, Math.floor(at / w)))
      clothes.push(seen(data, at * 3));
  const colours = typical(clothes, 6);
  if (!colours.length) return undefined;
  const isCloth = (at: number) => {
    const colour = seen(data, at * 3);
    return apart(colour, colours[nearest(colour, colours)] as Seen) < alike;
  };
  let found: Mask | undefined;
  for (const piece of large) {
    if (piece.filter(isCloth).length < piece.length * 0.5) continue;
    // Shoulders lie on a body; a wall beside a neck lies on nothing.
    const lowest = piece.filter((at) => at + w < people.length && !missing[at + w]);
    if (lowest.filter((at) => (people[at + w] as number) > 0.5).length < lowest.length * 0.7) continue;
    found ??= new Float32Array(people.length);
    for (const at of piece) found[at] = 1;
  }
  if (!found) return undefined;
  // What lies around them the nets only just know.
  const tall = Math.max(...faces.map(({ top, bottom }) => bottom - top));
  const near = soften(found, w, photo.height, tall / 4);
  return found.map((one, at) =>
    Math.max(one, Number(Math.min(people[at] as number, person[at] as number) > 0.85 && (near[at] as number) > 0.02)),
  );
}
