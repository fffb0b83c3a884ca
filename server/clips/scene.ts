import { randomUUID } from 'node:crypto';
import { existsSync } from 'node:fs';
import { rename, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { drawScene } from '../art/draw.ts';
import { scenesFolder } from '../storage.ts';
import { readStill, type Still, stillSize } from './camera.ts';
import type { Weather } from './weather.ts';

interface Place {
  /** What a sentence speaks of that is set here. */
  words: string;
  horizon: number;
  weather: Weather;
  nearness?: Still['nearness'];
}

/** Flat land: what lies lower in the picture is nearer. */
const land: Still['nearness'] = (_across, down) => Math.max(0, down) * 2;
/** Between two rows of houses the sides come closer too. */
const street: Still['nearness'] = (across, down) => Math.max(down * 2, Math.abs(across) * 1.6, 0);

/** The places that can be drawn, in the order of their numbers. */
const places: Place[] = [
  {
    words: 'meadow field grass garden farm summer spring flower sunset sunrise horse dog picnic',
    horizon: 0.5,
    weather: { count: 70, color: [1, 0.86, 0.6], size: 9, fall: -0.03, drift: 0.03 },
  },
  {
    words: 'lake sea ocean river water boat ship harbor harbour lighthouse island beach fish swim wave',
    horizon: 0.56,
    weather: { count: 45, color: [1, 0.9, 0.55], size: 8, fall: -0.015, drift: 0.02 },
  },
  {
    words: 'snow ice winter arctic aurora north mountain cabin frost cold wolf bear christmas',
    horizon: 0.62,
    weather: { count: 190, color: [1, 1, 1], size: 8, fall: 0.22, drift: 0.05 },
  },
  {
    words: 'desert dune sand camel sahara pyramid train caravan canyon heat',
    horizon: 0.44,
    weather: { count: 90, color: [1, 0.85, 0.65], size: 7, fall: 0.01, drift: 0.22 },
  },
  {
    words: 'cloud sky fly flying bird whale dragon plane balloon dream heaven wind',
    horizon: 0.5,
    weather: { count: 60, color: [1, 0.95, 0.9], size: 9, fall: 0.02, drift: 0.08 },
  },
  {
    words: 'moon space planet star astronaut rocket galaxy alien earth universe mars',
    horizon: 0.6,
    weather: { count: 50, color: [0.85, 0.9, 1], size: 6, fall: -0.01, drift: 0.015 },
  },
  {
    words: 'city street town neon rain car taxi robot tower tokyo night club drive people',
    horizon: 0.52,
    weather: { count: 170, color: [0.75, 0.85, 1], size: 2.4, fall: 1.6, drift: 0.02, long: 22 },
    nearness: street,
  },
];

/** The place that most of the sentence's words belong to; without any, its number decides. */
export function placeFor(sentence: string, seed: number): number {
  const said = (sentence.toLowerCase().match(/[a-z]+/g) ?? []).flatMap((word) => [word, word.replace(/s$/, '')]);
  const hits = places.map(({ words }) => words.split(' ').filter((word) => said.includes(word)).length);
  const most = Math.max(...hits);
  return most > 0 ? hits.lastIndexOf(most) : seed % places.length;
}

const looksOfAPlace = 6;

/** Drawing takes some seconds, so every picture is kept. */
async function drawnOnce(number: number): Promise<string> {
  const path = join(await scenesFolder(), `${number}.png`);
  if (!existsSync(path)) {
    const unfinished = `${path}-${randomUUID()}`;
    await writeFile(unfinished, await drawScene(number, stillSize));
    await rename(unfinished, path);
  }
  return path;
}

/** Draws a place that suits the sentence, without anyone in it. */
export async function drawPlace(sentence: string, seed: number): Promise<{ still: Still; weather: Weather }> {
  const number = placeFor(sentence, seed);
  const { horizon, weather, nearness = land } = places[number] as Place;
  const picture = await drawnOnce(number + places.length * (seed % looksOfAPlace));
  return { still: await readStill(picture, { horizon, nearness }, seed % 2 === 1), weather };
}
