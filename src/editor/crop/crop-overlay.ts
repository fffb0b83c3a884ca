import { grownBy } from '../../platform/rects';
import type { Rect } from '../../platform/window';
import { newShape, rectPath, setShape } from '../core/shapes';

/** How far the middle of the border lies outside the window, in widths of the border. */
const borderPlaces = { across: 0, inner: -0.5, outer: 0.5 };

/** How the crop window looks, and whether its edges can be dragged. */
export interface CropLook {
  readonly borderWidth: number;
  /** Where the border lies: across the window's edge, within it or around it. */
  readonly border: keyof typeof borderPlaces;
  /** Of the marks at the corners; 0 leaves them out. */
  readonly cornerWidth: number;
  readonly hasHandles: boolean;
  /** Marks in the middle of the sides, too. */
  readonly hasSideMarks?: boolean;
  /** A circle in the window's middle, where a face belongs; all around it is darker. */
  readonly hasFaceGuide?: boolean;
}

export const cropLook: CropLook = { borderWidth: 1.5, border: 'across', cornerWidth: 2, hasHandles: true };
export const innerCropLook: CropLook = { ...cropLook, border: 'inner' };
/** For a shape that can't be changed. */
export const fixedCropLook: CropLook = { ...innerCropLook, cornerWidth: 0, hasHandles: false };

const cornerLength = 20;

/** A thin line's soft shadow: how wide, and how dark, one on the other. */
const shadow = [14, 10, 6, 3].map((width) => ({ width, opacity: 0.022 }));

/** The crop window; all around it is dimmed by 0 to 1. While nothing is dimmed, lines show the thirds. */
export class CropOverlay {
  readonly #shade = newShape('path', { 'fill-rule': 'evenodd' });
  readonly #guide = newShape('path', { 'fill-rule': 'evenodd', 'fill-opacity': 0.38 });
  readonly #thirds = newShape('path', { fill: 'none', stroke: 'white', 'stroke-width': 0.3 });
  readonly #shadows = shadow.map(({ opacity }) =>
    newShape('path', { fill: 'none', stroke: 'black', 'stroke-opacity': opacity }),
  );
  readonly #border = newShape('path', { fill: 'none', stroke: 'white' });
  readonly #corners = newShape('path', { fill: 'none', stroke: 'white', 'stroke-linecap': 'square' });
  readonly element = newShape('g', {}, [
    ...[this.#shade, this.#guide, this.#thirds, ...this.#shadows],
    ...[this.#border, this.#corners],
  ]);

  show(clipRect: Rect, dim: number, look: CropLook): void {
    const { borderWidth, border, cornerWidth, hasFaceGuide = false, hasSideMarks = false } = look;
    const window = grownBy(clipRect, borderPlaces[border] * borderWidth);
    const { left, top, right, bottom } = window;
    const [width, height] = [right - left, bottom - top];
    const edge = rectPath(window);

    setShape(this.#shade, { d: dim ? `M-10000-10000H20000V20000H-10000Z${edge}` : '', 'fill-opacity': dim });

    const radius = width * 0.305;
    const [x, y] = [left + width / 2, top + height / 2];
    const arc = `a${radius} ${radius} 0 0 0`;
    setShape(this.#guide, {
      d: hasFaceGuide ? `${edge}M${x - radius} ${y}${arc} ${2 * radius} 0${arc} ${-2 * radius} 0` : '',
    });

    const thirds = [1 / 3, 2 / 3].map(
      (third) => `M${left + width * third} ${top}v${height}M${left} ${top + height * third}h${width}`,
    );
    setShape(this.#thirds, { d: dim ? '' : thirds.join('') });

    setShape(this.#border, { d: borderWidth ? edge : '', 'stroke-width': borderWidth });
    for (const [index, shape] of this.#shadows.entries()) {
      setShape(shape, { d: borderWidth ? edge : '', 'stroke-width': shadow[index]?.width ?? 0 });
    }

    // They reach a little below the border, so that no seam shows between the two.
    const seam = 0.5;
    const marks = grownBy(window, (cornerWidth + borderWidth - seam) / 2);
    const corners = [marks.left, marks.right].flatMap((x) =>
      [marks.top, marks.bottom].map((y) => {
        const [across, down] = [
          x === marks.left ? cornerLength : -cornerLength,
          y === marks.top ? cornerLength : -cornerLength,
        ];
        return `M${x} ${y + down}V${y}h${across}`;
      }),
    );
    const half = cornerLength / 2;
    const sides = [
      ...[marks.left, marks.right].map((x) => `M${x} ${top + height / 2 - half}v${cornerLength}`),
      ...[marks.top, marks.bottom].map((y) => `M${left + width / 2 - half} ${y}h${cornerLength}`),
    ];
    const all = [...corners, ...(hasSideMarks ? sides : [])];
    setShape(this.#corners, { d: cornerWidth ? all.join('') : '', 'stroke-width': cornerWidth + seam });
  }
}
