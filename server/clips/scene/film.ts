import { drawDrift, drifts } from '../drift.ts';
import { type Draw, frame } from '../frame.ts';
import { act } from './acting.ts';
import { bubbles, driftOf, falling, flash, swell } from './air.ts';
import { paintBackdrop } from './backdrop.ts';
import { drawLit } from './clay.ts';
import { hours } from './light.ts';
import { places } from './places/places.ts';
import type { Mood, Place } from './setting.ts';
import { type Camera, drawBackdrop, drawLayer, type Layer, nearAt } from './stage.ts';
import type { Script } from './story.ts';

async function setUp(place: Place, mood: Mood): Promise<Layer[]> {
  const props = place.props?.(mood) ?? [];
  const layers = props.map(async ({ draw, box, tall, blur, spots, isFlat }) => {
    const sprite = await drawLit(draw(mood), box, tall * frame.height, mood.light, blur);
    return spots.map(
      ([across, down, size = 1]): Layer => ({
        sprite,
        near: nearAt(down),
        order: isFlat ? 0 : undefined,
        at: () => ({ across, down, size }),
      }),
    );
  });
  return (await Promise.all(layers)).flat();
}

/** What a storm leaves of the light on things. */
const dimLamps = { key: '#a8b0c0', around: '#4a5266', rim: '#c8d4e8' };

/** Prepares all that a script needs; then any frame can be drawn. */
export async function rehearse({ cast, hour, place: setName, ...said }: Script): Promise<Draw> {
  const place: Place = places[setName];
  const light = { ...hours[hour], ...(said.weather === 'storm' && dimLamps), ...place.light };
  const mood: Mood = { ...said, light };
  const name = [setName, hour, said.season, said.weather, said.hasAurora && 'aurora'].filter(Boolean).join('-');
  const { layers: actors, speed } = await act(cast, place, mood);
  const backdrop = await paintBackdrop(name, place, mood, speed > 0 ? 1.8 : 1.15);
  const { horizon, pixels, width, height } = backdrop;
  const colorAt = (down: number) => {
    const row = Math.min(height - 1, Math.round((horizon + down) * height));
    const pixel = pixels[row * width + Math.round(width * 0.45)] as number;
    return `rgb(${pixel & 255},${(pixel >> 8) & 255},${(pixel >> 16) & 255})`;
  };
  const water = place.is === 'water' ? await swell(light, horizon, colorAt, place.stand) : [];
  const isInside = place.is === 'inside';
  const air = isInside ? [] : await falling(said.weather, light);
  const blown = said.hasBubbles ? await bubbles(light) : [];
  const layers = [...(await setUp(place, mood)), ...actors, ...water, ...air, ...blown];
  layers.sort((a, b) => (a.order ?? a.near) - (b.order ?? b.near));
  const outside = drifts[driftOf(said.weather)];
  const around = place.drifts ? drifts[place.drifts] : isInside ? drifts.dust : outside;
  return (second, into) => {
    const camera: Camera = { aside: speed * second, ahead: 0.014 * second };
    drawBackdrop(backdrop, second, camera, into);
    if (place.window) drawDrift(outside, second, into, place.window);
    for (const layer of layers) drawLayer(layer, second, horizon, camera, into);
    drawDrift(around, second, into);
    if (said.weather === 'storm' && !isInside) flash(second, into);
  };
}
