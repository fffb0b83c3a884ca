import { smooth } from '../../../art/kit/color.ts';
import { type Mask, type Photo, resize, resizeMask } from '../../base/photo.ts';
import { followEdges } from '../../base/planes.ts';
import { neighbours, partedIn } from '../../base/seams.ts';
import { amongThem, apart, nearest, type Seen, seen, typical } from '../../base/seen.ts';
import { joined } from '../joined.ts';
import { type Body, isCutOff } from './body.ts';
import { scaleFor } from './one-piece.ts';

/**
 * A hem in the shade or in coloured light has another colour than most of its garment, but one that a sleeve has there, too. What
 * surely is something else has the colour that most of the rest has.
 */
function addHem(found: Uint8Array, worn: Mask, colours: readonly Seen[], w: number, from: number): void {
  const inside = [...worn.keys()].filter((at) => at >= from && (worn[at] as number) > 0.5);
  const rest = inside.filter((at) => !found[at]).map((at) => colours[at] as Seen);
  if (!rest.length) return;
  const others = typical(rest, 4);
  const counts = others.map(() => 0);
  for (const colour of rest) counts[nearest(colour, others)] = (counts[nearest(colour, others)] as number) + 1;
  const sure = others.filter((_, place) => (counts[place] as number) > rest.length * 0.3);
  const isSleeve = amongThem(colours.slice(0, from).filter((_, at) => found[at]));
  const beside = neighbours(inside, w, worn.length);
  const bonds = new Int32Array(beside.length);
  const cost = new Int32Array(inside.length);
  for (const [turn, at] of inside.entries()) {
    const own = colours[at] as Seen;
    if (found[at]) cost[turn] = 1e6;
    else if (sure.some((other) => apart(own, other) < 0.06)) cost[turn] = -1e6;
    else if (isSleeve(own)) cost[turn] = 60;
    for (let way = turn * 4; way < turn * 4 + 4; way++) {
      const next = beside[way] as number;
      if (next >= 0)
        bonds[way] =
          1 + Math.round(200 * Math.exp(-((apart(own, colours[inside[next] as number] as Seen) / 0.04) ** 2)));
    }
  }
  const isOther = partedIn(beside, bonds, cost);
  const whole = Float32Array.from(found);
  for (const [turn, at] of inside.entries()) if (!isOther[turn]) whole[at] = 1;
  found.set(joined(whole, (at) => found[at] === 1, w));
}

/**
 * What somebody wears on the legs, where others hide so much of the trunk that its own colours can't be told: all of it has one
 * colour, which hardly anything above the waist has.
 */
function legsIn(worn: Mask, colours: readonly Seen[], isOwn: (at: number) => boolean, waist: number, hips: number) {
  const inside = [...worn.keys()].filter((at) => (worn[at] as number) > 0.2);
  const own = inside.filter(isOwn);
  const [above, below] = [own.filter((at) => at < waist), own.filter((at) => at >= hips)];
  const usual = [0, 1, 2].map((part) => {
    const sorted = Float32Array.from(below, (at) => (colours[at] as Seen)[part] as number).sort();
    return sorted[sorted.length >> 1] ?? 0;
  }) as Seen;
  const isLeg = (at: number) => apart(colours[at] as Seen, usual, 0.5) < 0.12;
  const isTold = below.filter(isLeg).length > below.length * 0.55 && above.filter(isLeg).length < above.length * 0.23;
  return isTold ? inside.filter((at) => at >= waist && isLeg(at)) : [];
}

/** Of all clothes those on the trunk, with their sleeves: neither trousers of another colour nor what is carried. */
export async function upperGarment(photo: Photo, all: Mask, body: Body): Promise<Mask> {
  const outline = await resizeMask(body.outline, body.photo, photo.width, photo.height);
  const clothes = all.map((value, at) => Math.min(value, outline[at] as number));
  // Without trousers there, the stripes of a shirt may differ as much from each other.
  if (isCutOff(body)) return clothes;
  const scale = scaleFor(photo, body);
  const [w, h] = [Math.round(photo.width * scale), Math.round(photo.height * scale)];
  const [small, worn] = [await resize(photo, w, h), await resizeMask(clothes, photo, w, h)];
  const toBody = body.photo.width / w;
  const long = body.hips - body.shoulders;
  const isTrunk = worn.map((value, at) => {
    const [x, y] = [(at % w) * toBody, Math.floor(at / w) * toBody];
    const down = (y - body.shoulders) / long;
    const off = Math.abs(x - body.middle(y)) / body.half;
    return value > 0.5 && down > -0.15 && down < 0.7 && off < 0.75 ? 1 : 0;
  });
  const colours = Array.from(worn, (_, at) => seen(small.data, at * 3));
  const trunk = colours.filter((_, at) => isTrunk[at]);
  const some = typical(trunk, 6);
  const counts = some.map(() => 0);
  for (const colour of trunk) counts[nearest(colour, some)] = (counts[nearest(colour, some)] as number) + 1;
  // Badges and belts say nothing about the sleeves.
  const main = some.filter((_, place) => (counts[place] as number) > trunk.length * 0.12);
  const closest = (colour: Seen) => Math.min(...main.map((one) => apart(one, colour, 0.25)));
  const alike = worn.map((value, at) =>
    value > 0.2 ? Math.max(isTrunk[at] as number, smooth(0.13, 0.06, closest(colours[at] as Seen))) : 0,
  );
  const calm = followEdges(small, alike, 4, 4e-4);
  const found = joined(calm, (at) => isTrunk[at] === 1, w);
  const waist = Math.floor((body.shoulders + long * 0.85) / toBody) * w;
  const shareOf = (mask: ArrayLike<number>, from: number, to: number) => {
    let [part, whole] = [0, 1e-6];
    for (let at = from; at < to; at++) {
      part += (worn[at] as number) * (mask[at] as number);
      whole += worn[at] as number;
    }
    return part / whole;
  };
  // Of a garment in many colours each is another one: a dress is told by what goes on below the waist.
  if (shareOf(found, 0, waist) < 0.8 && shareOf(alike, waist, w * h) > 0.4) return clothes;
  // Above the waist all is worn on the trunk, a sleeve in the shade too.
  for (let at = 0; at < waist; at++) if ((worn[at] as number) > 0.5) found[at] = 1;
  let legs: number[] = [];
  if (body.others) {
    const isOwn = (at: number) => Math.abs((at % w) * toBody - body.middle(Math.floor(at / w) * toBody)) < body.half;
    legs = legsIn(worn, colours, isOwn, waist, Math.floor(body.hips / toBody) * w);
  }
  if (!legs.length && shareOf(found, 0, w * h) > 0.85) return clothes;
  addHem(found, worn, colours, w, waist);
  for (const at of legs) found[at] = 0;
  const middle = await resize(photo, Math.min(photo.width, w * 2.5), Math.min(photo.height, h * 2.5));
  // Where nothing is worn there is no edge to find: the clothes end there anyway.
  const share = worn.map((value, at) => (value < 0.2 ? 1 : (found[at] as number)));
  const large = await resizeMask(share, small, middle.width, middle.height);
  const fine = await resizeMask(followEdges(middle, large, 4, 1e-4), middle, photo.width, photo.height);
  return clothes.map((value, at) => value * smooth(0.3, 0.7, fine[at] as number));
}
