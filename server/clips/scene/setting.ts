import { type Color, color, mix, scale } from '../../art/kit/color.ts';
import type { Picture, Size } from '../../art/kit/picture.ts';
import { aurora, makeSky, type Sky } from '../../art/scenes/sky.ts';
import type { Season, Weather } from '../../words/table.ts';
import type { drifts, Edges } from '../drift.ts';
import type { Light } from './light.ts';

export interface Mood {
  light: Light;
  season: Season;
  weather: Weather;
  hasAurora: boolean;
}

/** Under a closed sky all colors are paler. */
export const isGrey = ({ weather }: Mood) => weather === 'rain' || weather === 'storm' || weather === 'fog';

/** Something drawn once and set up at several spots. */
export interface Prop {
  box: readonly [number, number];
  draw(mood: Mood): string;
  /** Height in heights of the frame, for one that stands at the lower edge. */
  tall: number;
  spots: readonly (readonly [across: number, down: number, size?: number])[];
  blur?: number;
  /** Lies on the ground, under everybody's feet. */
  isFlat?: boolean;
}

export interface Place {
  horizon: number;
  /** Where the hero stands, below the horizon. */
  stand: number;
  /** Paints the place without anything that stands in it. */
  paint(size: Size, mood: Mood): Picture;
  props?(mood: Mood): Prop[];
  /** The light that rules here at any hour. */
  light?: Partial<Light>;
  /** What is here stands or swims in water, floats without any ground, or is under a roof. */
  is?: 'water' | 'weightless' | 'inside';
  /** How fast one gets along, as a share: what is heaped up would bend when it passes fast. */
  pace?: number;
  /** What floats here in any weather. */
  drifts?: keyof typeof drifts;
  /** What is seen through a window: its edges in pixels of the frame. */
  window?: Edges;
  /** Where things stand on a table before the people, below the horizon. */
  table?: number;
}

/** How much light a storm leaves. */
export const gloom = ({ weather }: Mood) => (weather === 'storm' ? 0.42 : 1);

export const greyed = (hex: string, mood: Mood): Color =>
  isGrey(mood) ? mix(color(hex), color('#6f7f92'), 0.72) : color(hex);

export function skyOf(mood: Mood, seed = 3): Sky {
  const { light } = mood;
  const { clouds: cover, sun } = light;
  const dim = isGrey(mood);
  const lights = aurora(1, 0.8, '#3dffb0', '#a04bff', (hex) => color(hex, 0.85));
  return makeSky({
    colors: light.sky.map(([up, hex, strength]) => [
      up,
      scale(greyed(hex, mood), strength * gloom(mood) * (dim ? 0.7 : 1)),
    ]),
    sun: { ...sun, size: dim ? 1e-6 : sun.size, color: scale(color(sun.hex), dim ? 0.12 : sun.strength) },
    stars: dim ? 0 : light.stars,
    clouds: [
      {
        amount: dim ? 0.85 : mood.hasAurora ? 0.1 : cover.amount,
        lit: scale(greyed(cover.lit, mood), cover.strength * gloom(mood) * (dim ? 0.75 : 1)),
        shade: scale(greyed(cover.shade, mood), cover.strength * 0.8 * gloom(mood) ** 2),
        seed,
      },
    ],
    ...(mood.hasAurora && { extra: lights }),
  });
}
