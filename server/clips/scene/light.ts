import type { Hour } from '../../words/table.ts';

/** The light of an hour: colors of a strength for the painted land, plain colors for drawn things. */
export interface Light {
  sky: readonly (readonly [up: number, hex: string, strength: number])[];
  sun: { across: number; up: number; hex: string; strength: number; size: number; halo: number };
  clouds: { lit: string; shade: string; strength: number; amount: number };
  stars: number;
  land: { hex: string; strength: number; from: Three; ambient: Three };
  haze: readonly [hex: string, strength: number];
  /** Light on things: from the front, from all around, and along the edge. */
  key: string;
  around: string;
  rim: string;
  /** Lamps and windows are lit. */
  isDark: boolean;
}

type Three = readonly [number, number, number];

export const hours: Readonly<Record<Hour, Light>> = {
  dawn: {
    sky: [
      [0, '#ffd9b8', 1.05],
      [0.16, '#f7b8b4', 0.9],
      [0.42, '#a9b6e2', 0.75],
      [0.8, '#6f8fcf', 0.6],
    ],
    sun: { across: -0.12, up: 0.07, hex: '#ffd9a8', strength: 1.3, size: 0.036, halo: 0.3 },
    clouds: { lit: '#ffdcc8', shade: '#a58fb8', strength: 1, amount: 0.42 },
    stars: 0,
    land: { hex: '#ffd2a4', strength: 2.2, from: [-0.5, 0.36, 0.7], ambient: [0.34, 0.33, 0.42] },
    haze: ['#ffd8c4', 1],
    key: '#ffe2c4',
    around: '#6a6278',
    rim: '#ffc890',
    isDark: false,
  },
  day: {
    sky: [
      [0, '#c4e6fb', 1.02],
      [0.18, '#86c6f6', 0.92],
      [0.5, '#3f97e6', 0.78],
      [0.9, '#2468c4', 0.66],
    ],
    sun: { across: 0.17, up: 0.38, hex: '#fff4dc', strength: 1.1, size: 0.03, halo: 0.16 },
    clouds: { lit: '#ffffff', shade: '#b4cbe8', strength: 1.1, amount: 0.34 },
    stars: 0,
    land: { hex: '#fff2d6', strength: 2, from: [-0.4, 0.72, -0.2], ambient: [0.42, 0.47, 0.56] },
    haze: ['#d4e8f6', 1],
    key: '#fff2dc',
    around: '#62687a',
    rim: '#fff0d0',
    isDark: false,
  },
  dusk: {
    sky: [
      [0, '#ffb46c', 1.15],
      [0.13, '#ff8f66', 0.95],
      [0.34, '#c9698a', 0.62],
      [0.75, '#4b4a92', 0.45],
    ],
    sun: { across: 0.13, up: 0.08, hex: '#ffb066', strength: 1.5, size: 0.04, halo: 0.34 },
    clouds: { lit: '#ffb98a', shade: '#80507c', strength: 0.95, amount: 0.44 },
    stars: 0.15,
    land: { hex: '#ffae62', strength: 2.7, from: [0.3, 0.26, 0.92], ambient: [0.28, 0.22, 0.3] },
    haze: ['#ffab7a', 0.95],
    key: '#ffd0a0',
    around: '#5a4460',
    rim: '#ffa860',
    isDark: false,
  },
  night: {
    sky: [
      [0, '#4a6aa8', 0.6],
      [0.26, '#223a74', 0.5],
      [0.8, '#0a1230', 0.5],
    ],
    sun: { across: 0.12, up: 0.34, hex: '#dbe6ff', strength: 0.8, size: 0.05, halo: 0.24 },
    clouds: { lit: '#9db4e0', shade: '#1a2850', strength: 0.55, amount: 0.3 },
    stars: 0.8,
    land: { hex: '#bcd0ff', strength: 0.85, from: [0.4, 0.5, 0.3], ambient: [0.12, 0.16, 0.28] },
    haze: ['#35558c', 0.55],
    key: '#c6cdf0',
    around: '#4a4f78',
    rim: '#c4d6ff',
    isDark: true,
  },
};
