import { grownBy } from '../../platform/rects';
import type { Rect } from '../../platform/window';
import { newShape, setShape } from '../core/shapes';
import { rectToView, type View } from '../core/view';

/** Thin frames around regions of a photo, as wide on the screen at any scale. */
export class RegionFrames {
  readonly element = newShape('g', { fill: 'none' });

  /** The chosen one closes in on its region while `sinceChoice` goes from 0 to 1. */
  show(regions: readonly Rect[], chosen: Rect | undefined, view: View, sinceChoice: number): void {
    const others = regions.filter((region) => region !== chosen);
    const count = others.length + (chosen ? 1 : 0);
    while (this.element.childElementCount > count) this.element.lastChild?.remove();
    while (this.element.childElementCount < count) {
      this.element.append(newShape('g', {}, [newShape('rect'), newShape('rect')]));
    }
    for (const [index, region] of others.entries()) {
      this.#frame(index, rectToView(view, region), 1.5, 'rgb(255 255 255 / 60%)');
    }
    if (!chosen) return;
    this.#frame(others.length, grownBy(rectToView(view, chosen), 14 * Math.max(0, 1 - sinceChoice)), 2.5, 'white');
  }

  #frame(index: number, { left, top, right, bottom }: Rect, width: number, color: string): void {
    const place = { x: left, y: top, width: right - left, height: bottom - top };
    const rx = Math.max(0, Math.min(12, place.width / 4, place.height / 4));
    const [rim, line] = (this.element.children[index] as Element).children as unknown as [Element, Element];
    // A dark rim, or white frames would be lost on a white wall.
    setShape(rim, { ...place, rx, stroke: 'rgb(0 0 0 / 30%)', 'stroke-width': width + 1.5 });
    setShape(line, { ...place, rx, stroke: color, 'stroke-width': width });
  }
}
