import { type Chalk, charcoal as draw } from '../techniques/charcoal.ts';
import { byHand, type Work } from './by-hand.ts';

/** Black on white, black and white on brown paper, red chalk, and white chalk on a dark sheet's blue. */
const sheets: Chalk[] = [
  { paper: '#f1ece2', coal: '#191616' },
  { paper: '#c2a37e', coal: '#2a1a14', white: '#fff8ea' },
  { paper: '#f3e6d0', coal: '#7c2f1e' },
  { paper: '#b3bec5', coal: '#14181f', white: '#ffffff' },
];

/** People are alone on their sheet: a place behind them was scribbles around their heads. */
const made = ({ people, isAway, finer, coarse, turn }: Work) =>
  draw(people, sheets[turn] as Chalk, { finer, coarse, isAlone: isAway });

export const charcoal = byHand(made, made);
