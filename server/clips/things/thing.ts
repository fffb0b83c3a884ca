import type { Action, Hour, Place, Season } from '../../words/table.ts';
import type { Light } from '../scene/light.ts';
import type { Worn } from './hats.ts';

/** What something does in a picture. */
export type Act = Action | 'stand';

/** How a thing is to be drawn: what the sentence says of it, and the moment. */
export interface Pose {
  /** Runs from 0 to 1 in one round of its movement. */
  beat: number;
  /** Its main color, when the sentence names one. */
  tint?: string | undefined;
  does: Act;
  /** What someone has in the hand, drawn around the point where it is held. */
  held?: string | undefined;
  /** What it has on its head. */
  worn?: readonly Worn[] | undefined;
  /** Counts those of its kind in a scene, from 0: they aren't all alike. */
  twin?: number;
  /** Sits on the ground, if at all. */
  isLow?: boolean;
  light: Light;
  season: Season;
}

/** One thing that a clip can show. */
export interface Thing {
  /** Width and height of its drawing; it stands on the lower edge. */
  box: readonly [number, number];
  /** Its height in heights of the frame. */
  tall: number;
  /** The width that it takes among others, where its drawing is much wider: in heights of the frame. */
  wide?: number;
  /** Where it belongs by itself. */
  lives: 'land' | 'air' | 'water' | 'deep' | 'sky';
  /** The place it is shown in when the sentence names none. */
  place?: Place;
  /** The hour that shows it best. */
  hour?: Hour;
  /** Goes up rather than along. */
  rises?: boolean;
  /** Gives music when someone plays it. */
  isLoud?: boolean;
  /** One drawing shows many of it. */
  isSwarm?: boolean;
  /** Stands still: one drawing is enough. */
  isStill?: boolean;
  /** People and animals come first in a scene. */
  isAlive?: boolean;
  /** An animal that can have a hat on. */
  isDressy?: boolean;
  /** Can hold something, and sit on something. */
  isPerson?: boolean;
  /** The colors of others of its kind, beside the first. */
  kin?: readonly string[];
  /** Keeps its own color, whatever the sentence says: a red fox is as red as foxes are. */
  isItsColor?: boolean;
  /** Where it is when it isn't the hero: far behind, right before it, under its feet, on the table, or in its hand. */
  stands?: 'behind' | 'before' | 'under' | 'table' | 'held';
  /** How far below the horizon it stands, where that is the same in any place. */
  foot?: number;
  /** Where a hand takes it. */
  grip?: readonly [number, number];
  /** How high someone sits on it, as a share of its height. */
  saddle?: number;
  /** Where someone sits on it, across from its middle, in heights of the frame. */
  seat?: number;
  /** Someone sits in it rather than on it. */
  isHull?: boolean;
  /** How high others go over it, as a share of its height. */
  deck?: number;
  /** Moves by itself when the sentence doesn't say what it does. */
  does?: Act;
  draw(pose: Pose): string;
}
