import { layOver } from '../base/people.ts';
import { photographed } from '../places/views.ts';
import { type Chalk, charcoal as draw } from '../techniques/charcoal.ts';
import { byHand, type Work } from './by-hand.ts';

interface Sheet extends Chalk {
  /** What is drawn behind people, a lighter hand's work. */
  places: readonly string[];
}

/** Black on white, black and white on brown paper, red chalk, and white chalk on a dark sheet's blue. */
const sheets: Sheet[] = [
  { paper: '#f1ece2', coal: '#191616', places: ['village-day-2', 'forest-day-3', 'beach-day-4'] },
  { paper: '#c2a37e', coal: '#2a1a14', white: '#fff8ea', places: ['forest-day-2', 'village-day-1', 'beach-day-2'] },
  { paper: '#f3e6d0', coal: '#7c2f1e', places: ['village-day-3', 'petals-day-1', 'village-day-1'] },
  { paper: '#b3bec5', coal: '#14181f', white: '#ffffff', places: ['beach-day-1', 'forest-day-1', 'beach-day-4'] },
];

async function made({ people, isAway, finer, coarse, turn, round }: Work) {
  const { places, ...chalk } = sheets[turn] as Sheet;
  if (!isAway) return draw(people, chalk, { finer, coarse });
  const place = await photographed({ view: places[round % places.length] as string }, people.photo, round % 2 === 1);
  const photo = layOver(place, people.photo, people.mask);
  return draw({ ...people, photo }, chalk, { finer, coarse, around: 0.5 });
}

export const charcoal = byHand(made, made);
