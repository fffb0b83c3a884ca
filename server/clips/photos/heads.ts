import { smooth } from '../../art/kit/color.ts';
import type { Face } from '../../pictures/base/faces.ts';
import type { Bend } from './sheet.ts';

/** How a head moves: it leans by an angle about its neck, and goes aside by so many pixels. */
interface Nod {
  angle: number;
  aside?: number;
}

/** Moves heads, each in its own way; shoulders stay. Between two heads, the nearer one counts. */
export function leaning(faces: readonly Face[], nods: readonly Nod[]): Bend {
  const heads = faces.map(({ left, right, top, bottom }, index) => {
    const tall = bottom - top;
    const { angle = 0, aside = 0 } = nods[index] ?? {};
    return { middle: (left + right) / 2, centre: (top + bottom) / 2, neck: bottom + tall * 0.22, tall, angle, aside };
  });
  return (x, y) => {
    const near = heads
      .map(({ middle, centre, tall }) => tall / (1 + Math.hypot(x - middle, y - centre)))
      .map((one) => one ** 4);
    const all = near.reduce((sum, one) => sum + one, 0);
    let [u, v] = [x, y];
    heads.forEach(({ middle, neck, tall, angle, aside }, index) => {
      const reach = smooth(neck + tall * 0.35, neck - tall * 0.4, y) * smooth(tall * 2, tall, Math.abs(x - middle));
      const share = (reach * (near[index] as number)) / all;
      u += share * (angle * (y - neck) - aside);
      v -= share * angle * (x - middle);
    });
    return [u, v];
  };
}
