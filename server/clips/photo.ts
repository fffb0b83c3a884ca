import { type Reading, read } from '../words/read.ts';
import { readStill, type Still, takeFrame } from './camera.ts';
import { drawDrift, drifts } from './drift.ts';
import type { Draw } from './frame.ts';
import { driftOf, falling, flash, weatherOf } from './scene/air.ts';
import { hours } from './scene/light.ts';
import { drawLayer } from './scene/stage.ts';
import { shine } from './shine.ts';

/** How bright a picture is, from 0 to 1. */
function brightness({ pixels }: Still): number {
  const step = 997;
  let sum = 0;
  for (let at = 0; at < pixels.length; at += step) sum += ((pixels[at] as number) >> 8) & 255;
  return sum / (255 * Math.ceil(pixels.length / step));
}

type Tint = readonly [red: number, green: number, blue: number];

/** The light that the words speak of, as shares of the photo's own. */
function tintFor({ place, hour, weather }: Reading): Tint | undefined {
  if (place === 'underwater') return [0.55, 0.9, 1];
  if (hour === 'night') return [0.5, 0.58, 0.85];
  if (weather === 'storm' || weather === 'rain') return [0.72, 0.78, 0.88];
  return hour === 'dusk' || hour === 'dawn' ? [1, 0.86, 0.74] : undefined;
}

function dye({ pixels }: Still, [red, green, blue]: Tint): void {
  for (const [at, old] of pixels.entries()) {
    const lit = [(old & 255) * red, ((old >> 8) & 255) * green, ((old >> 16) & 255) * blue] as const;
    pixels[at] = 0xff000000 | (lit[2] << 16) | (lit[1] << 8) | lit[0];
  }
}

const unmoved = { aside: 0, ahead: 0 };

/** The camera moves slowly into a photo, while light wanders over it and the air before it is alive. */
export async function movePhoto(file: string, sentence: string, seconds: number): Promise<Draw> {
  const still = await readStill(file);
  const said = read(sentence);
  const isDark = said.hour === 'night' || (said.hour === undefined && brightness(still) < 0.22);
  const tint = tintFor(said);
  if (tint) dye(still, tint);
  const weather = weatherOf(said);
  const layers = await falling(weather, hours[isDark ? 'night' : 'day']);
  const isUnderWater = said.place === 'underwater';
  const drift = drifts[isUnderWater ? 'bubbles' : driftOf(weather)];
  return (second, into) => {
    const share = second / seconds;
    takeFrame(still, share, into);
    shine({ place: 1.2 * share - 0.2, strength: isDark ? 0.3 : 0.6, isCool: isDark || isUnderWater }, into);
    for (const layer of layers) drawLayer(layer, second, 0.5, unmoved, into);
    drawDrift(drift, second, into);
    if (weather === 'storm') flash(second, into);
  };
}
