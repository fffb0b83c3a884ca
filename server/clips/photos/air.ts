/*
 * Draws small things such as snow, petals or bubbles that drift across a clip's frame. A table
 * gives each kind its number, size, speed and SVG drawing. Setup renders those drawings once into
 * pixel sheets, by nearness and turn, and scatters the things by a seeded random. The function it
 * hands back then works out positions from the second alone and stamps sheets into the frame, so
 * frames may be drawn in any order.
 */
import sharp from 'sharp';
import { seeded } from '../../art/kit/random.ts';
import type { Reading } from '../../words/read.ts';
import type { Size } from '../frame.ts';
import { weatherOf } from '../scene/air.ts';
import { type Sheet, stamp } from './sheet.ts';

interface Kind {
  count: number;
  /** The nearest, as a share of the frame's longer side. */
  size: number;
  /** Frames that the nearest travel in a second. */
  fall: number;
  /**
   * Sideways travel in a second, reckoned like the fall; below zero it goes left.
   */
  drift: number;
  /** Drawn in a box of 100, turned by so many degrees. */
  draw(turn: number): string;
}

const disc = (color: string, edge: number) =>
  `<radialGradient id="g"><stop offset="${edge}" stop-color="${color}"/><stop offset="1" stop-color="${color}" stop-opacity="0"/></radialGradient><circle cx="50" cy="50" r="46" fill="url(#g)"/>`;
/**
 * Squeezed before it is rotated, so the turned pictures differ in width as if it tumbled: 0.95 at
 * 0 degrees, about 0.67 at 45.
 */
const petal = (color: string, turn: number) =>
  `<g transform="rotate(${turn} 50 50) translate(50 50) scale(${0.45 + 0.5 * Math.abs(Math.cos(turn / 40))} 1) translate(-50 -50)"><path d="M50 8C82 22 84 70 50 92C16 70 18 22 50 8Z" fill="${color}"/><path d="M50 12C66 30 66 64 50 86" fill="none" stroke="#fff" stroke-opacity=".35" stroke-width="5"/></g>`;

/**
 * A negative fall rises. The literal keys survive the check against Kind, and AirName is made of
 * them.
 */
const kinds = {
  snow: { count: 260, size: 0.02, fall: 0.17, drift: 0.045, draw: () => disc('#ffffff', 0.35) },
  petals: { count: 100, size: 0.06, fall: 0.13, drift: 0.3, draw: (turn) => petal('#ffb3cd', turn) },
  bubbles: {
    count: 46,
    size: 0.026,
    fall: -0.2,
    drift: 0.008,
    draw: () =>
      '<circle cx="50" cy="50" r="44" fill="#bff4ff" fill-opacity=".14" stroke="#e6fdff" stroke-opacity=".75" stroke-width="5"/><ellipse cx="36" cy="34" rx="9" ry="6" fill="#fff" fill-opacity=".8"/>',
  },
  hearts: {
    count: 16,
    size: 0.05,
    fall: -0.13,
    drift: 0.01,
    draw: () =>
      '<path d="M50 90C14 62 6 46 6 30C6 14 18 6 30 6C40 6 47 12 50 22C53 12 60 6 70 6C82 6 94 14 94 30C94 46 86 62 50 90Z" fill="#ff5a78" fill-opacity=".88"/><path d="M22 34Q22 20 34 19" fill="none" stroke="#fff" stroke-opacity=".7" stroke-width="7" stroke-linecap="round"/>',
  },
  motes: { count: 44, size: 0.009, fall: -0.025, drift: 0.03, draw: () => disc('#ffe6b0', 0.1) },
  rain: {
    count: 200,
    size: 0.06,
    fall: 1.6,
    drift: -0.08,
    draw: () =>
      '<path d="M52 4L48 96" stroke="#dbe8ff" stroke-opacity=".55" stroke-width="2.4" stroke-linecap="round"/>',
  },
  wind: {
    count: 16,
    size: 0.2,
    fall: 0.01,
    drift: -1.1,
    draw: () => '<path d="M2 50H98" stroke="#fff" stroke-opacity=".4" stroke-width="1.3" stroke-linecap="round"/>',
  },
} as const satisfies Record<string, Kind>;

export type AirName = keyof typeof kinds;

/** What a sentence lets fall; else there is dust in the light. */
export function airOf(said: Pick<Reading, 'weather' | 'season'>): AirName {
  const weather = weatherOf(said);
  if (weather === 'snow' || weather === 'petals') return weather;
  return weather === 'rain' || weather === 'storm' ? 'rain' : 'motes';
}

export type Air = (second: number, into: Int32Array) => void;

const steps = 4;
const turns = 8;
/**
 * Floor rather than a remainder keeps rising things within 0 to 1: -0.2 becomes 0.8.
 */
const wrap = (value: number) => value - Math.floor(value);

/**
 * Things that pass through the air; the nearest are larger and out of focus. `isNear`: only those, which are few. Small ones
 * before a face look like spots on it.
 */
export async function air(name: AirName, size: Size, { isNear = false } = {}): Promise<Air> {
  const { count, size: share, fall, drift, draw }: Kind = kinds[name];
  const longest = Math.max(size.width, size.height);
  const turned = name === 'petals' ? turns : 1;
  const sprites: Sheet[][] = await Promise.all(
    Array.from({ length: steps }, (_, near) =>
      Promise.all(
        Array.from({ length: turned }, async (_, turn) => {
          // Four sizes, from 0.22 of the full one to all of it: snow in a frame 1280 long is 6 to
          // 26 pixels wide. Below 3 nothing would be left to see.
          const wide = Math.max(3, Math.round(longest * share * (0.22 + (0.78 * near) / (steps - 1))));
          const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${wide}" height="${wide}" viewBox="0 0 100 100">${draw((turn * 360) / turned)}</svg>`;
          const image = sharp(Buffer.from(svg));
          const soft = near === steps - 1 && wide > 8 ? image.blur(wide / 14 + 0.3) : image;
          const bytes = await soft.ensureAlpha().raw().toBuffer();
          // Multiplies colours by their alpha: 200 at alpha 128 is stored as 100.
          for (let at = 0; at < bytes.length; at += 4)
            for (let part = at; part < at + 3; part++)
              bytes[part] = ((bytes[part] as number) * (bytes[at + 3] as number)) / 255;
          // The copy has a buffer of its own; a Buffer's may be a larger, shared one, whose other
          // bytes would become pixels.
          return { width: wide, height: wide, pixels: new Int32Array(Uint8Array.from(bytes).buffer) };
        }),
      ),
    ),
  );
  const random = seeded(31 + count);
  // A fractional length is cut: 260 / 8 gives 32 flakes.
  const things = Array.from({ length: isNear ? count / 8 : count }, () => {
    // The power crowds things into the distance: 0.5 becomes about 0.22. Near ones start at 0.6,
    // so they use the two largest sizes only.
    const near = isNear ? 0.6 + 0.4 * random() : random() ** 2.2;
    return { near, x: random(), y: random(), speed: 0.3 + 0.7 * near, turn: random() * turned, sway: random() * 6 };
  });
  return (second, into) => {
    for (const { near, x, y, speed, turn, sway } of things) {
      // Runs from -0.15 to 1.15 of the width, so the jump back happens outside the frame.
      const across = wrap(x + second * drift * speed + 0.008 * Math.sin(second * 1.6 + sway)) * 1.3 - 0.15;
      const down = wrap(y + second * fall * speed) * 1.2 - 0.1;
      const row = sprites[Math.min(steps - 1, Math.floor(near * steps))] as Sheet[];
      // The nearest petals change picture almost five times a second; kinds with one picture
      // always get index 0.
      const sprite = row[Math.floor(turn + second * 5 * speed) % turned] as Sheet;
      stamp(sprite, across * size.width, down * size.height, size, into);
    }
  };
}
