import { addressOf } from '../../platform/sources';
import { newShape, rectPath, setShape } from '../core/shapes';
import { toView, type View } from '../core/view';
import { type Handle, handlePlace, handleSize, type Sticker } from './sticker';

const icons: Record<Handle, string> = {
  delete: 'assets/ic_sticker_delete.png',
  mirror: 'assets/ic_sticker_xflip.png',
  turn: 'assets/ic_sticker_drag_handle.png',
};
const handles = Object.keys(icons) as Handle[];

/** A border around the chosen sticker and the handles at its corners, which stay upright. */
export class StickerSelection {
  readonly #border = newShape('path', { fill: 'none', stroke: 'white' });
  readonly #handles = handles.map((handle) =>
    newShape('image', { href: addressOf(icons[handle]) ?? '', width: handleSize, height: handleSize }),
  );
  readonly element = newShape('g', {}, [this.#border, ...this.#handles]);

  constructor() {
    // White lines and icons would be lost on a white photo.
    for (const { style } of [this.#border, ...this.#handles]) style.filter = 'drop-shadow(0 0 5px rgb(0 0 0 / 0.7))';
  }

  show(sticker: Sticker, view: View): void {
    const middle = toView(view, sticker.center);
    const [x, y] = [sticker.size.width, sticker.size.height].map(
      (side) => (side * sticker.scale * view.scale - 1) / 2,
    ) as [number, number];
    setShape(this.#border, {
      d: rectPath({ left: -x, top: -y, right: x, bottom: y }),
      transform: `translate(${middle.x} ${middle.y}) rotate(${(sticker.angle * 180) / Math.PI})`,
    });
    for (const [index, handle] of handles.entries()) {
      const place = toView(view, handlePlace(sticker, handle));
      setShape(this.#handles[index] as Element, { x: place.x - handleSize / 2, y: place.y - handleSize / 2 });
    }
  }
}
