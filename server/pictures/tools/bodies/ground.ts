import { clamp } from '../../../art/kit/color.ts';
import type { Mask } from '../../base/photo.ts';
import { grow, lightness } from '../../base/planes.ts';
import type { Body } from './body.ts';
import type { Figure } from './figure.ts';

interface Lines {
  /** How much one would see that the ground has moved: 0 on a plain wall, 20 at most. */
  seen: number;
  /** How much of it are lines so bright, or so dark, that no filling continues them: from 0 to 1. */
  hard: number;
}

/** What lies close to somebody between two rows, where there is most of it. */
function linesIn({ photo, tall }: Body, people: Mask, around: Mask, from: number, to: number): Lines {
  const { width: w, height: h, data } = photo;
  const [step, cell] = [Math.max(4, Math.round(tall * 0.05)), Math.max(12, Math.round(tall * 0.2))];
  const [seen, hard]: [number[], number[]] = [[], []];
  for (let top = Math.max(0, Math.floor(from)); top < Math.min(h, to); top += cell)
    for (let left = 0; left < w; left += cell) {
      let [some, most, count] = [0, 0, 0];
      for (let y = top; y < Math.min(h - step, top + cell); y += 2)
        for (let x = left; x < Math.min(w - step, left + cell); x += 2) {
          const at = y * w + x;
          if ((around[at] as number) < 0.5) continue;
          if ([at, at + step, at + step * w].some((place) => (people[place] as number) > 0.02)) continue;
          const own = lightness(data, at * 3);
          const down = Math.abs(lightness(data, (at + step * w) * 3) - own);
          const apart = Math.max(down, Math.abs(lightness(data, (at + step) * 3) - own));
          some += clamp(apart - 8, 0, 20);
          most += clamp((apart - 60) / 40);
          count++;
        }
      if (count < (cell * cell) / 16) continue;
      seen.push(some / count);
      hard.push(most / count);
    }
  const highest = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length * 0.9)] ?? 0;
  return { seen: highest(seen), hard: highest(hard) };
}

function linesBeside(body: Body): { head: Lines; trunk: Lines } {
  const { photo, outline, others, face, tall, head, hips } = body;
  const { width: w, height: h } = photo;
  const all = others ? outline.map((value, at) => value + (others[at] as number)) : outline;
  // Close to somebody there are hairs.
  const people = grow(all, w, h, Math.round(tall * 0.15));
  const around = grow(all, w, h, Math.round(tall * 0.45));
  return {
    head: linesIn(body, people, around, head - tall * 0.2, face.bottom),
    trunk: linesIn(body, people, around, face.bottom, hips),
  };
}

/** From so much on, lines show that something has moved before them. */
const leastSeen = 2;
/** And from so much on, they can't be continued where they come out. */
const leastHard = 0.33;

/**
 * The same figure, as far as nobody sees what it leaves behind: before lines a head stays where it is, and before bright ones nothing
 * gets slimmer. `isPlain`: whether there is nothing in a row beside somebody but single hairs.
 */
export function settled(body: Body, figure: Figure): { figure: Figure; isPlain: (y: number) => boolean } {
  const { head, trunk } = linesBeside(body);
  const still = head.seen > leastSeen;
  const isPlain = (y: number) => (y < body.face.bottom ? head : trunk).seen < leastSeen;
  // What a smaller head would do, shoulders do.
  const broad = figure.shoulders ?? 0;
  const shoulders = still && broad > 0.05 ? broad + 0.03 : broad;
  if (trunk.hard < leastHard) return { figure: { ...figure, still, shoulders }, isPlain };
  const least = (by = 0) => Math.max(0, by);
  const held = {
    ...{ ...figure, still, taller: 0 },
    ...{ shoulders: least(shoulders), chest: least(figure.chest), waist: least(figure.waist) },
    // Shoulders that only rise would leave a notch in a line beside them.
    square: shoulders > 0.05 ? figure.square : 0,
    ...{ hips: least(figure.hips), legs: least(figure.legs), neck: least(figure.neck) },
  };
  return { figure: held, isPlain };
}
