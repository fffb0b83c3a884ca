import type { Mask } from '../base/photo.ts';
import { pieces, strokeWidth } from '../base/planes.ts';
import { areaOf, type Box, thingsIn } from '../base/things.ts';
import type { UserPhoto } from '../user-photo.ts';
import { everybody } from './bodies.ts';

/** How much of a hasty stroke lies on what it was meant for, and how far it goes across that: less is a stain or a badge. */
const [enough, across, acrossSomebody] = [0.36, 0.5, 0.8];
/** A thinner line than this, in widths of a figure, follows a wire or a scratch. */
const thinnest = 0.06;

const frameOf = (places: readonly number[], width: number): Box => {
  const frame = { left: width, top: Number.POSITIVE_INFINITY, right: 0, bottom: 0 };
  for (const at of places) {
    const [x, y] = [at % width, Math.floor(at / width)];
    frame.left = Math.min(frame.left, x);
    frame.right = Math.max(frame.right, x + 1);
    frame.top = Math.min(frame.top, y);
    frame.bottom = Math.max(frame.bottom, y + 1);
  }
  return frame;
};

const common = (a: Box, b: Box): number =>
  Math.max(0, Math.min(a.right, b.right) - Math.max(a.left, b.left)) *
  Math.max(0, Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top));

/** How many people such frames hold: somebody may have several, and a face within. */
function countIn(frames: readonly Box[]): number {
  const known: Box[] = [];
  for (const one of frames)
    if (known.every((other) => common(one, other) < Math.min(areaOf(one), areaOf(other)) * 0.5)) known.push(one);
  return known.length;
}

/**
 * A stroke through the middle of somebody, of a pet or of a thing is meant for all of it: then all of it counts as painted over.
 * Of those who touch nobody knows whom it was meant for.
 */
export async function withWholeFigure(user: UserPhoto, stroke: Mask): Promise<Mask> {
  const { width: w } = await user.at();
  const painted = [...stroke.keys()].filter((at) => (stroke[at] as number) > 0.5);
  const hint = frameOf(painted, w);
  const bodies = await everybody(user);
  const figureIn = (seen: Mask) => {
    const isSeen = Uint8Array.from(seen, (value) => Number(value > 0.5));
    return pieces(isSeen, w).find(
      (piece) => piece.filter((at) => (stroke[at] as number) > 0.5).length > painted.length * enough,
    );
  };
  const body = figureIn(bodies);
  const figure = body ?? figureIn(await user.foreground());
  if (!figure) return stroke;
  const whole = frameOf(figure, w);
  const frames = [...(await thingsIn(user)).filter(({ kind }) => kind === 0), ...(await user.faces())];
  const people = countIn(frames.filter((one) => common(one, whole) > areaOf(one) * 0.6));
  const [wide, high] = [whole.right - whole.left, whole.bottom - whole.top];
  const isAcross =
    (hint.bottom - hint.top) / high > across || (hint.right - hint.left) / wide > (body ? acrossSomebody : across);
  if (!isAcross || strokeWidth(stroke, w) < Math.min(wide, high) * thinnest) return stroke;
  if (people > (body ? 1 : 0)) return stroke;
  const all = stroke.slice();
  for (const at of figure) all[at] = 1;
  return all;
}

/** Whether a stroke goes across something that was recognised, and leaves most of it: a sofa would stay without its seat. */
export function leavesMost(stroke: Mask, things: readonly Box[], width: number): boolean {
  const painted = [...stroke.keys()].filter((at) => (stroke[at] as number) > 0.5);
  const hint = frameOf(painted, width);
  return things.some((thing) => {
    const isAcross =
      hint.right - hint.left > (thing.right - thing.left) * across ||
      hint.bottom - hint.top > (thing.bottom - thing.top) * across;
    return isAcross && common(hint, thing) > areaOf(hint) * 0.8 && painted.length < areaOf(thing) * 0.4;
  });
}
