import { chefHat, santaHat, witchHat } from '../../clips/things/hats.ts';
import { group } from '../../clips/things/svg.ts';
import type { ThingName } from '../../words/table.ts';
import type { Motif } from './painted/motifs.ts';

/** A hat of the clips, as far as it reaches up and down on the head that it was drawn for; its middle is at 490. */
const hat = (drawing: string, [top, end]: [number, number], brow: number, wide: number): Motif => ({
  box: [960, end - top],
  draw: () => group(`translate(-10 ${-top})`, drawing),
  colours: ['#d8302c'],
  worn: [wide, (brow - top) / (end - top)],
});

/** Hats that are known by who wears them. */
export const hatsOf: Partial<Record<ThingName, Motif>> = {
  santa: hat(santaHat, [0, 480], 290, 1.95),
  witch: hat(witchHat, [-340, 300], 240, 2.4),
  chef: hat(chefHat, [-210, 290], 250, 2.5),
};
