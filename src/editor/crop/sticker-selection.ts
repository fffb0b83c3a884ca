import { once } from '../../common/once';
import { pictures } from '../../platform/pictures';
import { toView, type View } from '../core/view';
import { type Handle, handlePlace, handleSize, type Sticker } from './sticker';

const iconFiles: Record<Handle, string> = {
  delete: 'assets/ic_sticker_delete.png',
  mirror: 'assets/ic_sticker_xflip.png',
  turn: 'assets/ic_sticker_drag_handle.png',
};
const handles = Object.keys(iconFiles) as Handle[];

let icons: ImageBitmap[] | undefined;
const loadIcons = once(async () => {
  icons = await Promise.all(handles.map((handle) => pictures.decode(iconFiles[handle])));
});

/** Draws a border around the chosen sticker and the handles at its corners, which stay upright. */
export function paintSelection(
  context: CanvasRenderingContext2D,
  sticker: Sticker,
  view: View,
  whenIconsCame: () => void,
): void {
  const middle = toView(view, sticker.center);
  const [width, height] = [sticker.size.width, sticker.size.height].map((side) => side * sticker.scale * view.scale);
  context.save();
  // White lines and icons would be lost on a white photo. Shadows don't grow with what casts them.
  context.shadowColor = 'rgb(0 0 0 / 0.7)';
  context.shadowBlur = 5 * context.getTransform().a;
  context.save();
  context.translate(middle.x, middle.y);
  context.rotate(sticker.angle);
  context.strokeStyle = 'white';
  context.lineWidth = 1;
  context.strokeRect(0.5 - (width ?? 0) / 2, 0.5 - (height ?? 0) / 2, (width ?? 0) - 1, (height ?? 0) - 1);
  context.restore();
  if (!icons) loadIcons().then(whenIconsCame, () => undefined);
  for (const [index, icon] of icons?.entries() ?? []) {
    const { x, y } = toView(view, handlePlace(sticker, handles[index] as Handle));
    context.drawImage(icon, x - handleSize / 2, y - handleSize / 2, handleSize, handleSize);
  }
  context.restore();
}
