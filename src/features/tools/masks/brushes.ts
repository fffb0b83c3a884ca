import type { Disposable } from '../../../common/scope';
import { computed, type ReadonlySignal, type Signal, signal } from '../../../common/signals';
import { lassoBrush, markingBrush } from '../../../editor/boards/mask-board';
import type { Brush } from '../../../editor/strokes/stroke';
import type { EditorSession } from '../engine/session';

/** Two brushes, each with a size of its own, and the one that is in the user's hand. */
export class Brushes implements Disposable {
  readonly both: Signal<readonly [Brush, Brush]>;
  readonly chosen: Signal<0 | 1>;
  readonly brush: ReadonlySignal<Brush>;
  /** A finger is on one of its sliders. */
  readonly isSetting: Signal<boolean> = signal(false);

  constructor(both: readonly [Brush, Brush], chosen: 0 | 1 = 0) {
    this.both = signal(both);
    this.chosen = signal(chosen);
    this.brush = computed(() => this.both.value[this.chosen.value]);
  }

  change(values: Partial<Pick<Brush, 'width' | 'opacity'>>): void {
    const [first, second] = this.both.peek();
    const changed = { ...this.brush.peek(), ...values };
    this.both.value = this.chosen.peek() ? [first, changed] : [changed, second];
  }

  dispose(): void {
    this.isSetting.value = false;
  }
}

/** Those that mark a part of the photo. Whoever opens the tool again finds them as they were. */
export const markingBrushesOf = ({ page, tool }: EditorSession): Brushes =>
  page.keep(`brushes of ${tool.peek()?.name}`, () => new Brushes([markingBrush, lassoBrush]));
