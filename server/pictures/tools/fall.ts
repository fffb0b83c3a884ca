import { clamp, smooth } from '../../art/kit/color.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { edgesOf, soften } from '../base/planes.ts';
import type { Cut, Place } from './bodies/cut.ts';

export interface Fall {
  /** Where on its cloth a place lies that belongs to the same piece as a pixel. */
  at(pixel: number, x: number, y: number): Place;
  /** The seams between sleeves and trunk: 1 in their midst. */
  seams: Mask;
}

interface Limb {
  from: Place;
  along: Place;
  long: number;
  /** How much of the sleeve lies above it. */
  before: number;
}

const limbsOf = (sleeve: readonly Place[]): Limb[] => {
  let before = 0;
  return sleeve.slice(1).map(([x, y], at) => {
    const from = sleeve[at] as Place;
    const long = Math.max(1, Math.hypot(x - from[0], y - from[1]));
    const limb: Limb = { from, along: [(x - from[0]) / long, (y - from[1]) / long], long, before };
    before += long;
    return limb;
  });
};

/** How far a pixel is along a limb, and beside it. */
const placeOn = ({ from, along }: Limb, x: number, y: number): Place => {
  const [dx, dy] = [x - from[0], y - from[1]];
  return [dx * along[0] + dy * along[1], dy * along[0] - dx * along[1]];
};

/** How a garment's cloth falls. Sleeves are cut from another place of it, and run along the arms. */
export function fallOf(photo: Photo, worn: Mask, { neck, hem, sleeves }: Cut, tall: number): Fall {
  const { width: w, height: h } = photo;
  const half = tall * 0.3;
  const [downX, downY] = [hem[0] - neck[0], hem[1] - neck[1]];
  const long = Math.max(1, Math.hypot(downX, downY));
  const trunk: Limb = { from: neck, along: [downX / long, downY / long], long, before: 0 };
  // Below a bare shoulder is no sleeve: an arm that was only guessed there would be a patch on a dress.
  const near = soften(worn, w, h, tall * 0.12);
  const isSleeve = ([[x, y] = neck]: readonly Place[]) => {
    const [column, row] = [clamp(Math.round(x), 0, w - 1), clamp(Math.round(y), 0, h - 1)];
    return (near[row * w + column] as number) > 0.05;
  };
  const arms = sleeves.filter(isSleeve).map(limbsOf);
  const whose = new Uint8Array(w * h);
  const seams = new Float32Array(w * h);
  const followed = arms.length ? edgesOf(photo, Math.max(2, tall / 12), 1e-3) : undefined;
  for (const [index, limbs] of arms.entries()) {
    const shape = new Float32Array(w * h);
    for (let at = 0; at < shape.length; at++) {
      if ((worn[at] as number) < 0.02) continue;
      const [x, y] = [at % w, Math.floor(at / w)];
      for (const [place, limb] of limbs.entries()) {
        const [along, beside] = placeOn(limb, x, y);
        const isLast = place === limbs.length - 1;
        const beyond = Math.max(0, -along, isLast ? along - limb.long - tall : along - limb.long);
        // The armhole runs down from the shoulder, however the arm is held.
        const toNeck = (x - limb.from[0] - limb.along[0] * along) * Math.sign(neck[0] - limb.from[0]);
        const inner = place ? 0 : smooth(tall * 0.5, 0, along) * Math.max(0, toNeck);
        // Beside an upper arm there is nothing but its sleeve.
        const wide = place || toNeck > 0 ? beside : beside * 0.4;
        const far = Math.hypot(beyond, wide) / half + (inner / half) * 1.5;
        shape[at] = Math.max(shape[at] as number, smooth(1.15, 0.85, far));
      }
    }
    const edge = followed?.(shape) ?? shape;
    const sharp = soften(edge, w, h, Math.max(1, tall / 60));
    for (let at = 0; at < edge.length; at++) {
      if ((sharp[at] as number) > 0.5) whose[at] = index + 1;
      seams[at] = Math.max(seams[at] as number, 1 - Math.abs(clamp(sharp[at] as number) - 0.5) * 2);
    }
  }
  return {
    seams,
    at(pixel, x, y) {
      const owner = whose[pixel] as number;
      const limbs = owner ? (arms[owner - 1] as Limb[]) : [trunk];
      let [best, limb, place] = [Number.POSITIVE_INFINITY, trunk, [0, 0] as Place];
      for (const one of limbs) {
        const [along, beside] = placeOn(one, x, y);
        const far = Math.hypot(Math.max(0, -along, along - one.long), beside);
        if (far < best - 1) [best, limb, place] = [far, one, [along, beside]];
      }
      return [-place[1] + (owner ? tall * 0.13 : 0), place[0] + limb.before + owner * tall * 0.17];
    },
  };
}
