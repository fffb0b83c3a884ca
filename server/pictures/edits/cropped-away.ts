import { splitPeople } from '../base/people.ts';
import { type Area, crop, type Photo } from '../base/photo.ts';
import { Refusal } from '../refusal.ts';
import { tallOf } from '../tools/faces/face.ts';
import type { UserPhoto } from '../user-photo.ts';
import { everybody } from './bodies.ts';

/** How much of whoever goes may still be seen, and how much of the others may be lost, as shares of who goes. */
const [mostLeft, mostLost] = [0.1, 0.4];
/** How far hair and ears reach beside a face, in heights of the face. */
const beside = 0.15;
/** The least that is kept of a photo's width, and the narrowest form of a picture. */
const [least, narrowest] = [0.3, 9 / 16];

/** The photo up to where somebody stands at one of its sides: friends who touch are parted by a cut, and nothing is made up. */
export async function croppedAway(user: UserPhoto, side: 'left' | 'right', longest: number): Promise<Photo> {
  const [photo, people, faces] = [await user.at(), await everybody(user), await user.faces()];
  if (faces.length < 2) throw new Refusal('Choose a photo of at least two people.');
  const { width: w } = photo;
  const isLeft = side === 'left';
  // From here on a photo is seen as if whoever goes stood on the right.
  const across = (x: number) => (isLeft ? w - 1 - x : x);
  const spans = faces.map(({ left, right }) => (isLeft ? [w - right, w - left] : [left, right]) as [number, number]);
  const gone = spans.reduce((last, [from, to], at) => {
    const [begin, end] = spans[last] as [number, number];
    return from + to > begin + end ? at : last;
  }, 0);
  const owners = await splitPeople(photo, people, faces);
  const [own, others] = [new Float64Array(w + 1), new Float64Array(w + 1)];
  for (const [at, owner] of owners.entries()) {
    if (owner < 0) continue;
    const count = owner === gone ? own : others;
    const x = across(at % w);
    count[x] = (count[x] as number) + 1;
  }
  const sum = (counts: Float64Array) => counts.reduce((all, count) => all + count, 0);
  const [all, total] = [sum(own), sum(others)];
  const roomOf = (index: number) => tallOf(faces[index] as (typeof faces)[number]) * beside;
  const from = Math.max(...spans.map(([, to], index) => (index === gone ? 0 : to + roomOf(index))));
  const until = (spans[gone] as [number, number])[0] - roomOf(gone);
  let [left, kept] = [0, 0];
  let best = { cost: Number.POSITIVE_INFINITY, x: 0, left: 0, lost: 0 };
  for (let x = 0; x < until; x++) {
    const [seen, lost] = [left / all, (total - kept) / all];
    // What is left of somebody shows more than a sleeve that is cut off.
    const cost = seen * 3 + lost;
    if (x >= from && cost <= best.cost) best = { cost, x, left: seen, lost };
    left += own[x] as number;
    kept += others[x] as number;
  }
  if (best.x < w * least || best.left > mostLeft || best.lost > mostLost)
    throw new Refusal('Choose a photo where people stand apart.');

  const large = await user.at(longest);
  const scale = large.width / w;
  const width = Math.floor(best.x * scale);
  const height = Math.min(large.height, Math.round(width / narrowest));
  const staying = faces.filter((_, index) => index !== gone);
  const highest = Math.min(...staying.map((face) => face.top - tallOf(face) * 0.7)) * scale;
  const area: Area = {
    left: isLeft ? large.width - width : 0,
    top: Math.round(Math.max(0, Math.min(large.height - height, highest))),
    width,
    height,
  };
  return crop(large, area);
}
