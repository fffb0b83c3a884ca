import { seeded } from '../../art/kit/random.ts';
import type { Reading } from '../../words/read.ts';
import type { Weather } from '../../words/table.ts';
import type { drifts } from '../drift.ts';
import { frame } from '../frame.ts';
import { mixed } from '../pixels.ts';
import { line, oval, shape, thin } from '../things/svg.ts';
import { drawLit, joined } from './clay.ts';
import type { Light } from './light.ts';
import type { Layer } from './stage.ts';

const falls = { winter: 'snow', autumn: 'leaves', spring: 'petals', summer: 'clear' } as const;

/** The weather that a sentence names, or what falls in its season. */
export const weatherOf = ({ weather, season = 'summer' }: Pick<Reading, 'weather' | 'season'>): Weather =>
  weather ?? falls[season];

/** What drifts through the air of a weather. */
export const driftOf = (weather: Weather): keyof typeof drifts =>
  weather === 'storm' ? 'rain' : weather === 'rain' || weather === 'snow' ? weather : 'dust';

/** Seconds at which lightning lights up everything. */
const flashes = [1.1, 1.24, 3.3, 5.2, 5.32, 7.1];

export function flash(second: number, into: Int32Array): void {
  const since = second - (flashes.findLast((start) => start <= second) ?? -1);
  if (since > 0.12) return;
  const share = Math.round(90 * (1 - since / 0.12));
  for (let at = 0; at < into.length; at++) into[at] = mixed(into[at] as number, -1, share);
}

const shapes = {
  petals: (turn: number) =>
    shape(`M50 10C80 20 ${86 - turn * 20} 70 50 92C${14 + turn * 20} 70 20 20 50 10Z`, '#f8a8c4'),
  leaves: (turn: number) =>
    shape(`M50 6C84 30 ${84 - turn * 30} 66 50 90C${16 + turn * 30} 66 16 30 50 6Z`, '#e8842c') +
    line('M50 20V98', '#a8541c', 5),
};

/** Petals or leaves that sail down between all things, or banks of fog. */
export async function falling(weather: Weather, light: Light): Promise<Layer[]> {
  if (weather === 'fog') return fog(light);
  if (weather !== 'petals' && weather !== 'leaves') return [];
  const drawn = [0, 0.5, 1, 0.5].map((turn) => drawLit(thin(shapes[weather](turn)), [100, 100], 54, light));
  const sprite = joined(await Promise.all(drawn));
  const random = seeded(5);
  return Array.from({ length: 54 }, () => {
    const [x, y, near, turn, speed] = [random(), random(), random() ** 2, random() * 6, 0.6 + random()] as const;
    return {
      sprite,
      near: 0.1 + near,
      isFree: true,
      at: (second) => ({
        across: ((x + second * 0.05 * speed + 0.02 * Math.sin(second * 2 + turn)) % 1) * 0.7 - 0.35,
        down: ((y + second * (0.07 + 0.12 * near) * speed) % 1) * 1.2 - 0.6,
        size: 0.25 + near * 0.9,
        turn: turn + Math.sin(second * 1.6 * speed + turn),
        round: second * speed * 0.8 + turn,
      }),
    };
  });
}

const bubble =
  '<radialGradient id="skin"><stop offset=".6" stop-color="#fff" stop-opacity=".06"/><stop offset=".86" stop-color="#bfe8ff" stop-opacity=".4"/><stop offset="1" stop-color="#ffc8f0" stop-opacity=".85"/></radialGradient>' +
  oval(50, 50, 48, 48, 'url(#skin)') +
  line('M22 40Q28 22 46 18', '#ffffff', 6) +
  oval(70, 74, 5, 4, '#ffffff');

/** Soap bubbles that rise between all things. */
export async function bubbles(light: Light): Promise<Layer[]> {
  const sprite = await drawLit(bubble, [100, 100], 90, light);
  const random = seeded(9);
  return Array.from({ length: 26 }, () => {
    const [x, y, near, late, speed] = [random(), random(), random(), random() * 6, 0.6 + random()] as const;
    return {
      sprite,
      near: 0.2 + near,
      isFree: true,
      at: (second) => ({
        across: x * 0.6 - 0.3 + 0.02 * Math.sin(second * speed + late),
        down: 0.4 - ((y + second * 0.07 * speed) % 1) * 0.95,
        size: 0.3 + near * 0.8,
      }),
    };
  });
}

async function fog(light: Light): Promise<Layer[]> {
  const pale = light.isDark ? '#8a9cc8' : '#f4f6f8';
  const fade = `<radialGradient id="fog"><stop stop-color="${pale}" stop-opacity=".5"/><stop offset="1" stop-color="${pale}" stop-opacity="0"/></radialGradient>`;
  const sprite = await drawLit(fade + oval(600, 120, 600, 120, 'url(#fog)'), [1200, 240], 200, light);
  return [0.05, 0.1, 0.18, 0.27, 0.36].map((down, at) => ({
    sprite,
    near: down * 2,
    isFree: true,
    at: (second) => ({
      across: 0.24 * Math.sin(at * 2.4) + 0.025 * second * (at % 2 ? 1 : -1),
      down: down + 0.03,
      size: 0.8 + down * 2,
    }),
  }));
}

/** Rows of low waves, in the color that the water has there. */
export async function swell(
  light: Light,
  horizon: number,
  colorAt: (down: number) => string,
  stand: number,
): Promise<Layer[]> {
  const rows = [0.07, stand - 0.035, stand + 0.012, stand + 0.1, 0.42].filter((down) => horizon + down < 1.05);
  const crest = 'M0 40C100 4 190 8 290 36S500 58 610 30S810 8 930 36S1150 56 1270 30S1490 10 1600 40';
  const foam = light.isDark ? '#b8d0f8' : '#ffffff';
  return Promise.all(
    rows.map(async (down, row) => {
      const [near, tint] = [down * 2, colorAt(down)];
      const tall = 0.05 + 0.07 * near;
      const fade = `<linearGradient id="fade" x2="0" y2="1"><stop stop-color="${tint}" stop-opacity=".96"/><stop offset=".45" stop-color="${tint}" stop-opacity=".8"/><stop offset="1" stop-color="${tint}" stop-opacity="0"/></linearGradient>`;
      const wave = `${fade}<path d="${crest}V140H0Z" fill="url(#fade)"/><path d="${crest}" fill="none" stroke="${foam}" stroke-opacity=".3" stroke-width="7"/>`;
      return {
        sprite: await drawLit(wave, [1600, 140], tall * frame.height, light),
        near: near + 0.015,
        at: (second: number) => ({
          across: 0.06 * near * Math.sin(second * 1.1 + row * 2),
          down: down + tall * 0.7 + 0.005 * Math.sin(second * 1.7 + row),
        }),
      };
    }),
  );
}
