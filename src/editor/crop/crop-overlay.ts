import { grownBy } from '../../platform/rects';
import type { Rect } from '../../platform/window';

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
  /** A circle in the window's middle, where a face belongs; all around it is darker. */
  readonly hasFaceGuide?: boolean;
}

export const cropLook: CropLook = { borderWidth: 1.5, border: 'across', cornerWidth: 2, hasHandles: true };
export const innerCropLook: CropLook = { ...cropLook, border: 'inner' };
/** For a shape that can't be changed. */
export const fixedCropLook: CropLook = { ...innerCropLook, cornerWidth: 0, hasHandles: false };

const cornerLength = 20;

/** Draws the crop window; all around it is dimmed by 0 to 1. While nothing is dimmed, lines show the thirds. */
export function paintCropOverlay(
  context: CanvasRenderingContext2D,
  clipRect: Rect,
  dim: number,
  { borderWidth, border, cornerWidth, hasFaceGuide = false }: CropLook,
): void {
  const window = grownBy(clipRect, borderPlaces[border] * borderWidth);
  const { left, top, right, bottom } = window;
  const [width, height] = [right - left, bottom - top];
  context.save();
  context.beginPath();
  context.rect(-1e4, -1e4, 3e4, 3e4);
  context.rect(left, top, width, height);
  context.fillStyle = `rgb(0 0 0 / ${dim})`;
  context.fill('evenodd');

  if (hasFaceGuide) {
    context.beginPath();
    context.rect(left, top, width, height);
    context.arc(left + width / 2, top + height / 2, width * 0.305, 0, 2 * Math.PI);
    context.fillStyle = 'rgb(0 0 0 / 0.38)';
    context.fill('evenodd');
  }

  context.strokeStyle = 'white';
  if (dim === 0) {
    context.lineWidth = 0.3;
    context.beginPath();
    for (const third of [1 / 3, 2 / 3]) {
      context.moveTo(left + width * third, top);
      context.lineTo(left + width * third, bottom);
      context.moveTo(left, top + height * third);
      context.lineTo(right, top + height * third);
    }
    context.stroke();
  }

  if (borderWidth > 0) {
    context.lineWidth = borderWidth;
    context.shadowColor = 'rgb(0 0 0 / 0.54)';
    // Shadows don't grow with what casts them.
    context.shadowBlur = 7 * context.getTransform().a;
    context.strokeRect(left, top, width, height);
    context.shadowColor = 'transparent';
  }

  if (cornerWidth > 0) {
    // They reach a little below the border, so that no seam shows between the two.
    const seam = 0.5;
    context.lineWidth = cornerWidth + seam;
    context.lineCap = 'square';
    const marks = grownBy(window, (cornerWidth + borderWidth - seam) / 2);
    context.beginPath();
    for (const x of [marks.left, marks.right]) {
      for (const y of [marks.top, marks.bottom]) {
        context.moveTo(x, y + (y === marks.top ? cornerLength : -cornerLength));
        context.lineTo(x, y);
        context.lineTo(x + (x === marks.left ? cornerLength : -cornerLength), y);
      }
    }
    context.stroke();
  }
  context.restore();
}
