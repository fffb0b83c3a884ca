import { at, awayTo } from '../places/in-place.ts';
import type { Light } from '../places/light.ts';
import type { Scene } from '../places/set-before.ts';
import { inView } from '../places/views.ts';
import type { Recipe } from '../recipe.ts';
import { needCompany } from './company.ts';

/** The light of many small lamps, which flatters. */
const lamps: Light = {
  key: [1.12, 0.94, 0.78],
  from: [-0.5, -0.5, 0.65],
  around: [0.46, 0.4, 0.38],
  rim: [1.8, 1.15, 0.7],
};

/** A garden in the evening, below strings of lamps. */
const inGarden = (night: number): Scene => ({ ...inView(`party-${night}`), light: lamps });

const party = awayTo(({ turn }) => inGarden(turn + 1));
export const bestFriends: Recipe = async (brief) => {
  await needCompany(brief.photo, 'Choose a photo of at least two people.');
  return party(brief);
};

/** A dark room full of candles, which light the faces as well. */
export const candlelight = awayTo((turn) => ({
  ...inView(`candles-${turn.turn + 1}`),
  // Out of focus, they would be bulbs.
  isSharp: true,
  isRoom: true,
  light: {
    key: [1.15, 0.92, 0.68],
    from: [0.5, -0.05, 0.8],
    fill: [0.4, 0.29, 0.2],
    around: [0.26, 0.2, 0.15],
    rim: [1.6, 0.9, 0.42],
    level: 0.82,
  },
  finish: { bloom: 0.25, vignette: 0.2, grain: 0.015, saturation: 1 },
}));

/** Two canvases for each turn. */
const canvases = [
  [1, 5],
  [2, 6],
  [3, 7],
  [4, 8],
] as const;
/** Pale ones show how little light was on somebody. */
const darkCanvases = [
  [1, 5],
  [2, 6],
  [8, 2],
  [4, 6],
] as const;

/** A canvas painted by hand, a large soft lamp on one side, and a little light from behind on the other. */
export const studioLight = awayTo((turn) => ({
  ...inView(`studio-${at<readonly [number, number]>(turn, canvases, darkCanvases)[turn.round % 2 ? 1 : 0]}`),
  light: {
    key: [1.06, 1.02, 0.98],
    from: [0.55, -0.45, 0.7],
    fill: [0.2, 0.2, 0.21],
    around: [0.3, 0.3, 0.31],
    rim: [0.7, 0.68, 0.66],
  },
  finish: { bloom: 0.08, vignette: 0.2, grain: 0.006, saturation: 1 },
}));
