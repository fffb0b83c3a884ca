import { type Photo, resize } from './photo.ts';
import { soften } from './planes.ts';

/** How far on both sides of an edge colours are compared. */
const far = 4;
/** What a pixel may add, so that a lamp beside somebody doesn't count for all else. */
const most = 150;
/** Differences that nobody sees. */
const unseen = 10;

/**
 * How much of the outline of what was there still shows in a filled hole: by how much the ground differs on both sides of its edge,
 * in what it differs anyway around it. At 0.6 hardly anybody sees it, at 1 somebody's ghost stands there. `open`: 1 in the hole,
 * `ground`: 1 for what may be compared with it, both in the size in which the hole was filled.
 */
export async function outlineLeft(filled: Photo, open: Uint8Array, ground: Uint8Array, w: number): Promise<number> {
  const h = open.length / w;
  const { data } = await resize(filled, w, h);
  const [hole, beside] = [new Float32Array(open), new Float32Array(w * h)];
  for (let at = 0; at < w * h; at++) beside[at] = open[at] ? 0 : (ground[at] as number);
  const [within, without, near] = [soften(hole, w, h, far), soften(beside, w, h, far), soften(hole, w, h, far * 5)];
  const isEdge = (at: number) => (within[at] as number) > 0.2 && (without[at] as number) > 0.2;
  const isAround = (at: number) => (near[at] as number) > 0.03 && (without[at] as number) > 0.9;
  const [off, usual] = [new Float32Array(w * h), new Float32Array(w * h)];
  const [own, other] = [new Float32Array(w * h), new Float32Array(w * h)];
  for (let part = 0; part < 3; part++) {
    for (let at = 0; at < w * h; at++) {
      own[at] = (data[at * 3 + part] as number) * (hole[at] as number);
      other[at] = (data[at * 3 + part] as number) * (beside[at] as number);
    }
    const [inside, outside] = [soften(own, w, h, far), soften(other, w, h, far)];
    for (let at = 0; at < w * h; at++) {
      const here = (outside[at] as number) / (without[at] as number);
      if (isEdge(at)) off[at] = (off[at] as number) + Math.abs((inside[at] as number) / (within[at] as number) - here);
      if (!isAround(at)) continue;
      for (const next of [at + 2 * far, at + 2 * far * w])
        if ((without[next] ?? 0) > 0.9) {
          const there = (outside[next] as number) / (without[next] as number);
          usual[at] = (usual[at] as number) + Math.abs(here - there) / 2;
        }
    }
  }
  let [sum, edge, all, around] = [0, 1, 0, 1];
  for (let at = 0; at < w * h; at++) {
    if (isEdge(at)) {
      sum += Math.min(most, off[at] as number);
      edge++;
    }
    if (isAround(at)) {
      all += Math.min(most, usual[at] as number);
      around++;
    }
  }
  return sum / edge / (all / around + unseen);
}
