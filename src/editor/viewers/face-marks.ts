import { clamp } from '../../common/numbers';
import type { FaceSides } from '../../media/faces/sides';
import type { Rect, Size } from '../../platform/window';
import { motionTime } from '../../ui/motion';
import { newShape, setShape } from '../core/shapes';
import type { View } from '../core/view';

/** What is marked, in the photo's pixels. */
export interface Marked {
  faces: readonly Rect[];
  chosen: Rect | undefined;
  /** Nothing until they are measured; a face that has none gets corners around it. */
  sides: ReadonlyMap<Rect, FaceSides> | undefined;
}

/** Lines of a mark, and how wide they are on the screen. */
interface Mark {
  path: string;
  width: number;
}

/** Two strokes along a face. The scale leads from the photo's pixels to those of the mark. */
export function paintFaceMarks({ left, top, right, bottom }: Rect, sides: FaceSides, scale: number): Mark {
  const [width, height] = [right - left, bottom - top];
  const stroke = ([[x, y], [toX, toY]]: FaceSides['left'], outwards: number) => {
    const [startX, startY] = [(x + outwards * width) * scale, y * scale];
    const [endX, endY] = [toX * scale, (toY + 0.064 * height) * scale];
    return `M${startX} ${startY}Q${startX} ${startY + 0.72 * (endY - startY)} ${endX} ${endY}`;
  };
  return {
    path: stroke(sides.left, -0.065) + stroke(sides.right, 0.065),
    width: clamp(Math.min(width, height) * scale * 0.05, 1.5, 3),
  };
}

/** Four round corners within the edges of a box. */
export function paintFaceChoice({ left, top, right, bottom }: Rect, scale: number, longestArm: number): Mark {
  const width = Math.min(Math.min(right - left, bottom - top) * scale * 0.075, 4);
  const [l, t, r, b] = [
    left * scale + width / 2,
    top * scale + width / 2,
    right * scale - width / 2,
    bottom * scale - width / 2,
  ];
  const arm = clamp(Math.min(r - l, b - t) * 0.25, 8, longestArm);
  const round = clamp(arm * 0.5, 6, 12);
  const corner = (x: number, y: number, inX: 1 | -1, inY: 1 | -1) =>
    `M${x + inX * arm} ${y}H${x + inX * round}Q${x} ${y} ${x} ${y + inY * round}V${y + inY * arm}`;
  return { path: corner(l, t, 1, 1) + corner(r, t, -1, 1) + corner(l, b, 1, -1) + corner(r, b, -1, -1), width };
}

const [light, dark] = ['#d590ff', '#7c49ff'];
let count = 0;

const gradient = (id: string, across: 0 | 1, stops: readonly (readonly [number, string])[]) =>
  newShape(
    'linearGradient',
    { id, x1: 0, y1: 0, x2: across, y2: 1 - across },
    stops.map(([offset, color]) => newShape('stop', { offset, 'stop-color': color })),
  );

/** Marks the faces to choose from, the chosen one in colour. The lines keep their width when the photo is zoomed. */
export class FaceMarks {
  readonly #id = `face-marks-${++count}`;
  readonly #marks = newShape('g', { fill: 'none', 'stroke-linecap': 'round' });
  readonly element = newShape('g', {}, [
    newShape('defs', {}, [
      gradient(`${this.#id}-sides`, 0, [
        [0, light],
        [1, dark],
      ]),
      gradient(`${this.#id}-corners`, 1, [
        [0, light],
        [0.2, dark],
        [0.8, dark],
        [1, light],
      ]),
    ]),
    this.#marks,
  ]);
  #shown: Marked | undefined;
  #home = 0;

  /** `home` is the scale at which the whole photo is seen. */
  show(marked: Marked, view: View, home: number, area: Size): void {
    if (marked !== this.#shown || home !== this.#home) this.#draw(marked, home, area);
    setShape(this.#marks, { transform: `translate(${view.x} ${view.y}) scale(${view.scale / home})` });
  }

  #draw(marked: Marked, home: number, area: Size): void {
    const { faces, chosen, sides } = marked;
    const before = this.#shown?.chosen;
    this.#shown = marked;
    this.#home = home;
    this.#marks.replaceChildren();
    // With a single one there is nothing to choose.
    if (!sides || faces.length < 2) return;
    const longestArm = Math.min(area.width, area.height) > 540 ? 32 : 28;
    // The chosen one lies on top.
    for (const face of faces.toSorted((a, b) => Number(a === chosen) - Number(b === chosen))) {
      const lines = sides.get(face);
      const mark = lines ? paintFaceMarks(face, lines, home) : paintFaceChoice(face, home, longestArm);
      const shape = this.#lines(mark, face === chosen ? `url(#${this.#id}-${lines ? 'sides' : 'corners'})` : 'white');
      if (face !== chosen) setShape(shape, { opacity: lines ? 0.5 : 0.6 });
      this.#marks.append(shape);
      if (face === chosen && chosen !== before) closeIn(shape);
    }
  }

  #lines({ path, width }: Mark, color: string): SVGElement {
    const line = (stroke: string, wider: number) =>
      newShape('path', { d: path, stroke, 'stroke-width': width + wider, 'vector-effect': 'non-scaling-stroke' });
    // On a dark rim, or they would be lost on a white wall.
    return newShape('g', {}, [line('rgb(0 0 0 / 30%)', 1.5), line(color, 0)]);
  }
}

function closeIn(mark: SVGElement): void {
  Object.assign(mark.style, { transformBox: 'fill-box', transformOrigin: 'center' });
  mark.animate([{ scale: 1.15 }, { scale: 1 }], { duration: motionTime(mark, 200), easing: 'ease-out' });
}
