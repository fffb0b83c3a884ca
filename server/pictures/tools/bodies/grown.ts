import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { colourAt } from '../bend.ts';
import { tallOf } from '../faces/face.ts';
import { edgesOf } from './bend-person.ts';
import type { Body } from './body.ts';

/** By how much faces may get longer: beyond that they are somebody else's. */
const longest = 0.06;

/** How much of each row or column holds no head: from 0 to 1. */
const freeOf = (long: number, heads: readonly (readonly [from: number, to: number])[]) =>
  new Float32Array(long).map((_, at) =>
    heads.reduce((free, [from, to]) => {
      const half = (to - from) / 2;
      return Math.min(free, smooth(half, half * 1.35, Math.abs(at - from - half)));
    }, 1),
  );

/** Which columns hold people: from 0 to 1. */
function peopledIn({ photo: { width, height }, outline, others }: Body): Float32Array {
  const columns = new Float32Array(width);
  for (let x = 0; x < width; x++) {
    let sum = 0;
    for (let at = x; at < outline.length; at += width) sum += (outline[at] as number) + (others?.[at] ?? 0);
    columns[x] = smooth(0, 0.06, sum / height);
  }
  return soften(columns, width, 1, width * 0.02);
}

const sumOf = (values: Float32Array) => values.reduce((sum, value) => sum + value, 0);

/** For each place in the result, which begins at `from`, where it comes from: `larger` tells how much each place of the photo grows. */
function drawnOut(from: number, larger: Float32Array): Float32Array {
  let at = from;
  return larger.map(() => {
    const own = at;
    at += 1 / (larger[clamp(Math.round(at), 0, larger.length - 1)] as number);
    return own;
  });
}

/**
 * Broader or taller bodies without a bent wall, and without rubber arms around a shoulder: whole columns and rows grow by so much, with all
 * that is there. Heads keep their form but for a `share`, and what is beside everybody makes room.
 */
export function grown(body: Body, found: readonly Face[], across: number, longer: number, share = 0): Photo {
  const { photo, feet, hips, head: highest } = body;
  const { width: w, height: h } = photo;
  const faces = found.length ? found : [body.face];
  const edges = edgesOf(body);
  const isPart = !edges.isWhole;
  // The rest of a larger photo follows: nobody can rise there, and legs only get longer for what all above them loses. Where the photo
  // itself cuts a body off, it goes on down instead.
  const isHeld = isPart && edges.bottom !== 'cut';
  // Much of it would tear whoever stands at the sides of a part.
  const [down, heads] = isPart ? [longer, 0] : [longer, Math.min(share, longest / Math.max(longer, longest))];
  const crown = Math.max(0, Math.min(highest, ...faces.map((face) => face.top - tallOf(face) * 0.45)));
  const rows = freeOf(
    h,
    faces.map((face) => [face.top - tallOf(face) * 0.35, face.bottom + tallOf(face) * 0.05]),
  ).map((value) => Math.max(heads, value));
  const first = isHeld ? hips : Math.min(...faces.map(({ bottom }) => bottom));
  rows.fill(isPart ? 0 : heads, 0, Math.round(clamp(first, 0, h)));
  const free = Math.max(1, sumOf(rows));
  const peopled = peopledIn(body);
  const [all, beside] = [sumOf(peopled), w - sumOf(peopled)];
  const bodies = freeOf(
    w,
    faces.map((face) => [face.left - tallOf(face) * 0.15, face.right + tallOf(face) * 0.15]),
  ).map((value, x) => value * (peopled[x] as number));
  const broad = sumOf(bodies);
  // What gets slimmer has to be filled by what is beside it, or heads would grow.
  const wider = Math.max(across, (-0.3 * beside) / Math.max(1, broad));
  const own = all + broad * wider;
  const fitting = isHeld ? h / (h + free * down) : 1;
  const room = clamp((w - own * fitting) / Math.max(1, beside), 0.8, 1.3);
  // Where there is too little of it beside broad people, heads get smaller, and the photo loses a little at its sides.
  const least = (w - beside * room) / own;
  const head = isPart ? least : Math.min(1, least) ** 0.8;
  const by = isPart ? down : Math.min(0.4, (h / head - h) / free + down);
  const more = (h + free * by) * head - h;
  const above = isPart ? 0 : clamp(crown - h * 0.035, 0, Math.max(0, feet < h - 4 ? more : more * 0.7));
  const columns = bodies.map((value, x) => {
    const share = peopled[x] as number;
    return (room * (1 - share) + share + value * wider) * (1 + (head - 1) * share);
  });
  const fromX = drawnOut(Math.max(0, sumOf(columns) - w) / 2 / (columns[0] as number), columns);
  const fromY = drawnOut(
    above / head,
    rows.map((value) => head * (1 + by * value)),
  );
  const rim = Math.min(14, 0.04 * Math.min(w, h));
  const [leftEnd, rightEnd] = [edges.left, edges.right].map((edge) => (edge === 'cut' ? w : 0)) as [number, number];
  const fade = (far: number, moved: number) => (isPart ? smooth(rim, rim + 1 + 2.4 * Math.abs(moved), far) : 1);
  const data = new Uint8ClampedArray(photo.data.length);
  const colour = [0, 0, 0];
  for (let y = 0; y < h; y++)
    for (let x = 0; x < w; x++) {
      const [u, v] = [(fromX[x] as number) - x, (fromY[y] as number) - y];
      const toEnds = Math.min(y, isHeld ? h - 1 - y : h);
      const [left, top] = [
        x + u * fade(toEnds, u),
        y + v * fade(Math.min(toEnds, x + leftEnd, w - 1 - x + rightEnd), v),
      ];
      data.set(colourAt(photo, clamp(left, 0, w - 1), clamp(top, 0, h - 1), colour), (y * w + x) * 3);
    }
  return { ...photo, data };
}
