import { box, dot, line, oval, shape, soft, thin, wave } from './svg.ts';
import type { Pose, Thing } from './thing.ts';

const sofa = ({ tint = '#3f8f94' }: Pose) =>
  thin(line('M110 300V330M590 300V330', '#7a5238', 24)) +
  soft(box(70, 20, 560, 230, tint, 54)) +
  soft(box(110, 164, 242, 80, tint, 30) + box(350, 164, 242, 80, tint, 30)) +
  soft(box(60, 224, 580, 84, tint, 26)) +
  soft(box(14, 110, 110, 198, tint, 46) + box(576, 110, 110, 198, tint, 46)) +
  soft(box(146, 96, 100, 96, '#ffd25a', 26) + box(470, 96, 100, 96, '#f2803e', 26));

const bed = ({ tint = '#5a8ad0' }: Pose) =>
  thin(line('M50 300V360M650 300V360', '#8a5c3c', 30)) +
  soft(box(18, 20, 60, 320, '#a8703f', 24) + box(626, 130, 58, 210, '#a8703f', 24)) +
  soft(box(70, 220, 570, 96, '#f8f4ec', 26)) +
  soft(box(82, 150, 170, 96, '#ffffff', 40)) +
  soft(shape('M200 190Q420 150 636 190V316Q420 346 190 316Z', tint)) +
  thin(shape('M196 186Q420 146 638 186V214Q420 176 194 218Z', '#fdf6ea'));

const foam = [
  [70, 96, 34],
  [120, 78, 40],
  [180, 90, 36],
  [246, 76, 42],
  [318, 90, 36],
  [384, 76, 42],
  [446, 88, 38],
  [500, 98, 30],
] as const;
const bathtub = ({ beat, tint = '#f6f8fb' }: Pose) =>
  thin(line('M540 120V40Q540 14 506 18', '#aab6c6', 18) + dot(120, 316, 20, '#d8b04a') + dot(440, 316, 20, '#d8b04a')) +
  soft(shape('M26 110H534C530 220 500 310 430 312H130C60 310 30 220 26 110Z', tint)) +
  soft(box(8, 94, 546, 36, tint, 18)) +
  soft(foam.map(([x, y, r], at) => dot(x, y + 3 * wave(beat, at * 0.2), r, '#fdfeff')).join('')) +
  thin(oval(420, 52, 34, 24, '#ffd23e') + dot(444, 26, 20, '#ffd23e') + shape('M460 24L484 30L460 38Z', '#f2803e')) +
  dot(450, 22, 4, '#2b1a20');

const inside = { lives: 'land' as const, place: 'room' as const, stands: 'behind' as const };

/** What one sits or lies on at home. */
export const furniture = {
  sofa: { ...inside, isStill: true, saddle: 0.36, seat: 0, box: [700, 330], tall: 0.25, draw: sofa },
  bed: { ...inside, isStill: true, saddle: 0.44, seat: 0, isHull: true, box: [700, 370], tall: 0.24, draw: bed },
  bathtub: { ...inside, saddle: 0.62, seat: 0, isHull: true, box: [560, 340], tall: 0.24, draw: bathtub },
} satisfies Partial<Record<string, Thing>>;
