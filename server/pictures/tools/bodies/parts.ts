import { clamp, smooth } from '../../../art/kit/color.ts';
import { type Face, placedFace } from '../../base/faces.ts';
import { type PartsAndThings, seenParts } from '../../base/parts.ts';
import { type Mask, type Photo, resize, resizeMask } from '../../base/photo.ts';
import { edgesOf, soften } from '../../base/planes.ts';
import { type Colours, coloursOf } from '../colours.ts';
import { maskBack } from '../faces/cut.ts';
import { findEye } from '../faces/eyes.ts';
import { isDrawn, tallOf } from '../faces/face.ts';
import { joined } from '../joined.ts';
import { followDown } from './long-hair.ts';
import { type Shares, usualShares } from './usual.ts';

/** Pixels of the longer side: what is what, and how fine its edges are. */
const [longest, finest] = [320, 900];
/** Colours fall into boxes, so many for each of light, red and yellow. */
const boxes = 20;

function boxesOf({ light, red, yellow }: Colours): Uint16Array {
  const place = (value: number, low: number, high: number) =>
    clamp(Math.floor(((value - low) / (high - low)) * boxes), 0, boxes - 1);
  return new Uint16Array(light.length).map((_, at) => {
    const [r, y] = [place(red[at] as number, -0.12, 0.2), place(yellow[at] as number, -0.18, 0.2)];
    return (place(light[at] as number, 0, 1) * boxes + r) * boxes + y;
  });
}

/** How often a part has each colour. Counts spread to the boxes beside them, since photos have noise and shadows. */
function frequencies(box: Uint16Array, share: Mask, person: Mask): Float32Array {
  let counts = new Float32Array(boxes ** 3);
  let all = 1;
  for (const [at, own] of box.entries()) {
    // What is unsure would only teach the wrong colours.
    const sure = (person[at] as number) > 0.8 ? smooth(0.4, 0.9, share[at] as number) : 0;
    counts[own] = (counts[own] as number) + sure;
    all += sure;
  }
  for (const step of [1, boxes, boxes * boxes, boxes * boxes])
    counts = counts.map((own, at) => 0.5 * own + 0.25 * ((counts[at - step] ?? 0) + (counts[at + step] ?? 0)));
  return counts.map((count) => count / all);
}

/** What is neither of two parts is the third: finding its edges as well would only take time. */
const restOf = (hair: Mask, skin: Mask): Mask => hair.map((value, at) => Math.max(0, 1 - value - (skin[at] as number)));

/** Learns the colours of each part where it usually is, and looks again: after a few rounds both agree. */
function agreed(photo: Photo, person: Mask, usual: Shares, colours: Colours): Shares {
  const box = boxesOf(colours);
  const follow = edgesOf(photo, 4, 4e-4);
  let shares = usual;
  for (let round = 0; round < 4; round++) {
    const found = shares.map((share, kind) => {
      const often = frequencies(box, share, person);
      return (usual[kind] as Mask).map((value, at) => value * ((often[box[at] as number] as number) + 2e-4));
    });
    for (let at = 0; at < person.length; at++) {
      const all = found.reduce((sum, mask) => sum + (mask[at] as number), 1e-9);
      for (const mask of found) mask[at] = (mask[at] as number) / all;
    }
    const [hair, skin] = [found[0], found[1]].map((mask) => follow(mask as Mask)) as [Mask, Mask];
    shares = [hair, skin, restOf(hair, skin)];
  }
  return shares;
}

/** Each part hangs together. A lock beside the neck is no collar, a dark sleeve no hair, and hair that shines no skin. */
function sorted([hair, skin, clothes]: Shares, usual: Shares, person: Mask, width: number, chin: number): void {
  const isSure = (own: Mask, often: Mask) => (at: number) =>
    Math.min(own[at] as number, often[at] as number) > 0.6 && (person[at] as number) > 0.8;
  const low = ((chin + person.length / width) / 2) * width;
  const isWorn = isSure(clothes, usual[2]);
  const isDressed = joined(clothes, (at) => at > low && isWorn(at), width);
  const isFace = joined(
    skin,
    isSure(
      skin,
      usual[1].map((value) => value - 0.25),
    ),
    width,
  );
  for (let at = 0; at < person.length; at++) {
    const isLock = !isDressed[at] && (usual[0][at] as number) > (usual[1][at] as number);
    const isShine = !isFace[at] && at < chin * width;
    for (const other of [isLock && clothes, isShine && skin]) {
      if (!other) continue;
      hair[at] = (hair[at] as number) + (other[at] as number);
      other[at] = 0;
    }
  }
  const isHair = joined(hair, isSure(hair, usual[0]), width);
  for (const at of hair.keys()) if (!isHair[at]) hair[at] = 0;
}

/** Drawn eyes are as black as hair, and often touch it. */
async function takeEyesOut(photo: Photo, face: Face, [hair, skin]: Shares): Promise<void> {
  if (!(await isDrawn(photo, face))) return;
  for (const side of [0, 1] as const) {
    const { cut, whole, isHidden } = await findEye(photo, face, side, true);
    if (isHidden) continue;
    const eye = soften(await maskBack(whole, cut, photo), photo.width, photo.height, tallOf(face) / 50);
    for (const [at, value] of eye.entries()) {
      const own = (hair[at] as number) * smooth(0.02, 0.15, value);
      hair[at] = (hair[at] as number) - own;
      skin[at] = (skin[at] as number) + own;
    }
  }
}

/** Tells hair, skin and clothes apart: of drawn people by their colours, since no net knows them. */
export async function partsOf(photo: Photo, people: Mask, faces: readonly Face[]): Promise<PartsAndThings> {
  return (await seenParts(photo, people, faces)) ?? learnedParts(photo, people, faces);
}

async function learnedParts(photo: Photo, people: Mask, faces: readonly Face[]): Promise<PartsAndThings> {
  const scale = Math.min(1, longest / Math.max(photo.width, photo.height));
  const [w, h] = [Math.round(photo.width * scale), Math.round(photo.height * scale)];
  const [small, person] = [await resize(photo, w, h), await resizeMask(people, photo, w, h)];
  const near = faces.map((face) => placedFace(face, scale));
  const colours = coloursOf(small);
  const usual = await usualShares(small, person, near, colours);
  const shares = agreed(small, person, usual, colours);
  sorted(shares, usual, person, w, Math.min(...near.map(({ bottom }) => bottom)));
  const sure = await resizeMask(followDown(shares, person, near, colours, w), small, photo.width, photo.height);

  const size = Math.min(1, finest / Math.max(photo.width, photo.height));
  const middle = await resize(photo, photo.width * size, photo.height * size);
  const follow = edgesOf(middle, 4, 1e-4);
  const [hair, skin] = (await Promise.all(
    [shares[0], shares[1]].map(async (mask) => {
      const isMost = mask.map((value, at) =>
        value >= Math.max(...shares.map((other) => other[at] as number)) ? 1 : 0,
      );
      const large = await resizeMask(soften(isMost, w, h, 1), small, middle.width, middle.height);
      return resizeMask(follow(large), middle, photo.width, photo.height);
    }),
  )) as [Mask, Mask];
  const parts: Shares = [hair, skin, restOf(hair, skin)];
  for (const face of faces) await takeEyesOut(photo, face, parts);
  for (let at = 0; at < people.length; at++) {
    const all = parts.reduce((sum, mask) => sum + (mask[at] as number), 1e-6);
    for (const mask of parts) mask[at] = smooth(0.25, 0.75, (mask[at] as number) / all) * (people[at] as number);
    const unsure = (parts[0][at] as number) * (1 - (sure[at] as number));
    parts[0][at] = (parts[0][at] as number) - unsure;
    parts[2][at] = (parts[2][at] as number) + unsure;
  }
  const nothing = new Float32Array(people.length);
  return { hair: parts[0], skin: parts[1], clothes: parts[2], hats: nothing, held: nothing };
}
