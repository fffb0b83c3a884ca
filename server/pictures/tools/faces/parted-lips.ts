import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import type { Place } from './cut.ts';
import { lineThrough } from './lowered-lid.ts';
import { type MouthLight, mouthInside } from './teeth.ts';

/** How lips part; sizes are in distances of the eyes' outer corners. */
export interface Parting {
  tall: number;
  /** How much of that the upper lip goes up. */
  upper: number;
  /** How quickly lips part beside the corners: 1 is an arch, less is blunter. */
  arch: number;
  /** Whether the photo has the upper teeth already. */
  hasTeeth?: true;
}

export interface PartedLips {
  /** How far up or down the colour of a place comes from. */
  from(x: number, y: number): number;
  /** Paints what shows between the lips over a colour. */
  paint(x: number, y: number, colour: number[]): void;
}

/** Parts lips whose inner edges lie at `places`: what is above them goes up, what is below goes down. */
export function partedLips(
  face: Face,
  places: ReadonlyMap<number, Place>,
  { tall, upper, arch, hasTeeth }: Parting,
  light: MouthLight,
): PartedLips {
  const [cos, sin] = [Math.cos(face.roll), Math.sin(face.roll)];
  const levelOf = ([x, y]: Place): Place => [x * cos + y * sin, y * cos - x * sin];
  const level = (at: number) => levelOf(places.get(at) ?? (face.points[at] as Place));
  const [above, below] = [rings.mouth.slice(0, 11), [...rings.mouth.slice(10), rings.mouth[0]]].map((line) =>
    lineThrough(line.map(level)),
  ) as [(u: number) => number, (u: number) => number];
  const [left, right, middle, nose, chin] = [78, 308, 13, 2, 152].map(level) as [Place, Place, Place, Place, Place];
  const [a, b] = [face.points[33], face.points[263]] as [Place, Place];
  const unit = Math.hypot(a[0] - b[0], a[1] - b[1], ((a[2] ?? 0) as number) - ((b[2] ?? 0) as number));
  /** From -1 in the left corner to 1 in the right one. */
  const across = (u: number) =>
    u < middle[0] ? (u - middle[0]) / (middle[0] - left[0]) : (u - middle[0]) / (right[0] - middle[0]);
  const edges = (u: number): readonly [top: number, bottom: number, up: number, down: number] => {
    const [own, under] = [above(u), below(u)];
    const wanted = unit * tall * Math.max(0, 1 - across(u) ** 2) ** arch;
    const more = Math.max(0, wanted - Math.max(0, under - own));
    return [own - more * upper, under + more * (1 - upper), more * upper, more * (1 - upper)];
  };
  const soft = Math.max(0.7, unit * 0.005);
  return {
    from(x, y) {
      const [u, v] = levelOf([x, y]);
      if (u <= left[0] || u >= right[0] || v < nose[1] || v > chin[1]) return 0;
      const [top, bottom, up, down] = edges(u);
      if (v < (top + bottom) / 2) return up * (1 - clamp((top - v) / (top - nose[1]))) ** 1.5;
      return -down * (1 - clamp((v - bottom) / (chin[1] - bottom))) ** 1.5;
    },
    paint(x, y, colour) {
      const [u, v] = levelOf([x, y]);
      if (u <= left[0] || u >= right[0]) return;
      const [top, bottom] = edges(u);
      const share = smooth(-soft, soft, v - top) * smooth(-soft, soft, bottom - v);
      if (share < 0.01) return;
      const inside = mouthInside(across(u), (v - top) / unit, (bottom - top) / unit, light, soft / unit, hasTeeth);
      for (let part = 0; part < 3; part++)
        colour[part] = (colour[part] as number) * (1 - share) + (inside[part] as number) * share;
    },
  };
}
