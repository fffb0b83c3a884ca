import { clamp } from '../../../art/kit/color.ts';
import type { Place } from './cut.ts';
import type { Pull } from './rubber.ts';
import type { Upright } from './upright.ts';

const upper = [78, 191, 80, 81, 82, 13, 312, 311, 310, 415, 308];
const lower = [78, 95, 88, 178, 87, 14, 317, 402, 318, 324, 308];
const above = [61, 185, 40, 39, 37, 0, 267, 269, 270, 409, 291];
const below = [61, 146, 91, 181, 84, 17, 314, 405, 321, 375, 291];

export interface MouthForm {
  /** In distances of the eyes' outer corners: 0.56 is a mouth at rest. */
  width: number;
  /** How much higher the corners lie than the middle, in widths of the mouth. */
  lift: number;
  /** How far the lips part, in widths of the mouth; left out, they stay as they are. */
  open?: number;
}

/** The height of a line at a place across; beyond its ends it goes on level. */
function heightAt(line: readonly Place[], x: number): number {
  const next = line.findIndex(([u]) => x <= u);
  if (next <= 0) return (line.at(next ? -1 : 0) as Place)[1];
  const [a, b] = [line[next - 1] as Place, line[next] as Place];
  return a[1] + ((b[1] - a[1]) * (x - a[0])) / Math.max(0.01, b[0] - a[0]);
}

/** A mouth as it is and as it is to be, on a head that is upright. */
export class Lips {
  readonly width: number;
  readonly middle: number;
  readonly isOpen: boolean;
  /** How far the lips part in the middle, and how far the corners rise, in pixels. */
  readonly open: number;
  readonly lift: number;
  readonly #points: readonly Place[];
  readonly #wide: number;
  readonly #old: readonly [Place[], Place[]];
  readonly #new: readonly [Place[], Place[]];

  constructor({ points, span, aside, isDrawn }: Upright, form: MouthForm, showsTeeth: boolean) {
    this.#points = points;
    const [left, top, right, bottom] = [78, 13, 308, 14].map((at) => points[at] as Place) as [
      Place,
      Place,
      Place,
      Place,
    ];
    this.width = right[0] - left[0];
    this.middle = top[0];
    const gap = (bottom[1] - top[1]) / this.width;
    this.isOpen = gap > (isDrawn && !showsTeeth ? 0.25 : 0.1);
    // Who laughs keeps a laugh's wide mouth: made narrow again it would be a muzzle.
    const isSmile = form.lift > 0.1;
    const own = this.isOpen ? gap : 0;
    const open = isSmile ? Math.max(form.open ?? 0, own * 0.8) : (form.open ?? own);
    this.open = open * Math.max(form.width * span * 0.86, isSmile ? this.width : 0) * (isDrawn ? 1 : 1 - aside * 0.4);
    this.#wide = 1 + (clamp((form.width * span * 0.86) / this.width, isSmile ? 1 : 0.72, 1.3) - 1) * (1 - aside * 0.7);
    const lifted = (top[1] + bottom[1]) / 2 - (left[1] + right[1]) / 2;
    // Who smiles already still gets a wider smile: an unchanged picture is no answer.
    const least = isSmile ? 0.05 : -0.16;
    this.lift = clamp(form.lift * this.width - lifted, least * this.width, 0.24 * this.width);
    this.#old = [upper.map((at) => points[at] as Place), lower.map((at) => points[at] as Place)];
    this.#new = [upper.map((at) => this.#wanted(at, 0)), lower.map((at) => this.#wanted(at, 1))];
  }

  /** Half of the mouth's width on that side of its middle. */
  #half(x: number): number {
    const [left, right] = [this.#points[78] as Place, this.#points[308] as Place];
    return Math.max(1, x < this.middle ? this.middle - left[0] : right[0] - this.middle);
  }

  #wanted(at: number, lip: 0 | 1): Place {
    const [x, y] = this.#points[at] as Place;
    const out = Math.abs(clamp((x - this.middle) / this.#half(x), -1, 1));
    const line = (heightAt(this.#old[0], x) + heightAt(this.#old[1], x)) / 2;
    const apart = (lip ? 0.78 : -0.22) * this.open * (1 - out ** 2.4);
    const own = y - heightAt(this.#old[lip], x);
    return [this.middle + (x - this.middle) * this.#wide, line - this.lift * (out ** 1.7 - 0.25) + apart + own];
  }

  /** Where one lip's points go; those of the other stay with it. */
  pulls(lip: 0 | 1): Pull[] {
    const closed = ([x]: Place): Place => [x, (heightAt(this.#old[0], x) + heightAt(this.#old[1], x)) / 2];
    const edge = this.#old[lip].map((from, at) => ({
      from: this.isOpen ? from : closed(from),
      to: this.#new[lip][at] as Place,
    }));
    const outside = (lip ? below : above).map((at) => ({ from: this.#points[at] as Place, to: this.#wanted(at, lip) }));
    return [...edge, ...outside];
  }

  /** What a place across has to do with the new mouth: its edges there, and how far beside it that is. */
  at(x: number) {
    const beside = Math.max(0, Math.abs(x - this.middle) - this.#half(x) * this.#wide);
    return { high: heightAt(this.#new[0], x), low: heightAt(this.#new[1], x), beside };
  }

  /** Where a place inside the new mouth was before, and how much of it could be seen then. */
  before(x: number, below: number) {
    const from = this.middle + (x - this.middle) / this.#wide;
    const y = heightAt(this.#old[0], from) + below;
    return { place: [from, y] as Place, left: this.isOpen ? heightAt(this.#old[1], from) - y : 0 };
  }
}
