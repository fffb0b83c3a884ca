/** Faster than this, in sheets a second, the direction alone decides. */
const flick = 0.6;

/** Where a sheet goes that is let go: open, which is 1, or to where it rests. */
export function goalOf(place: number, speed: number, rest: number): number {
  if (Math.abs(speed) > flick) return speed > 0 ? 1 : rest;
  return place > (1 + rest) / 2 ? 1 : rest;
}

/** A spring with so much friction that it never swings back: mass 0.5, stiffness 100, damping 15.556. */
const [slow, quick] = [-9.074, -22.038];

/** Where the sheet is on its way to a goal, some seconds after it was let go there. */
export function placeAt(from: number, speed: number, goal: number, seconds: number): number {
  const way = from - goal;
  const part = (speed - quick * way) / (slow - quick);
  return goal + part * Math.exp(slow * seconds) + (way - part) * Math.exp(quick * seconds);
}

/** How fast a finger moves: over its last moments, in pixels a second; none once it has stopped. */
export class Trail {
  #points: { at: number; time: number }[] = [];

  add(at: number, time: number): void {
    this.#points = [...this.#points.filter((point) => time - point.time < 80), { at, time }];
  }

  speed(now: number): number {
    const [first] = this.#points;
    const last = this.#points.at(-1);
    if (!first || !last || last.time === first.time || now - last.time > 60) return 0;
    return (1000 * (last.at - first.at)) / (last.time - first.time);
  }
}
