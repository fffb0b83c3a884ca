import { type Chalk, charcoal as draw } from '../techniques/charcoal.ts';
import { byHand, type Work } from './by-hand.ts';

/** Black on white, black and white on brown paper, red chalk, and white chalk on a dark sheet's blue. */
const sheets: Chalk[] = [
  { paper: '#f1ece2', coal: '#191616' },
  { paper: '#c2a37e', coal: '#2a1a14', white: '#fff8ea' },
  { paper: '#f3e6d0', coal: '#9a3a22' },
  { paper: '#8d9aa3', coal: '#14181f', white: '#ffffff' },
];

const made = ({ people, isAway, finer, coarse, turn }: Work) =>
  draw(people, sheets[turn] as Chalk, { finer, coarse, isVignette: isAway });

export const charcoal = byHand(made, made);
