import { color } from './kit/color.ts';
import { finish } from './kit/finish.ts';
import type { Size } from './kit/picture.ts';
import { daylight, type Lighting, type Person, type Place, paintPerson } from './people/person.ts';
import { paintCity } from './scenes/city.ts';
import * as places from './scenes/places.ts';

/**
 * A lit person on a transparent ground, as PNG. Without a place, the head and the chest fill the picture.
 * @public
 */
export async function drawPerson(
  person: Person,
  size: Size,
  place?: Place,
  light: Lighting = daylight,
): Promise<Buffer> {
  const { width, height } = size;
  const where = place ?? { x: width / 2, y: height * 0.42, head: height * 0.42 };
  const picture = await paintPerson(person, size, where, light);
  return finish(picture, { bloom: 0, vignette: 0, grain: 0 }).toSharp().png().toBuffer();
}

const street = (size: Size, { seed = 3 }: places.View) =>
  paintCity(size, {
    seed,
    signs: ['#ff3d9a', '#3de0ff', '#ffb03d', '#8a5bff'],
    haze: color('#3a2a6a', 0.8),
    sky: [
      [0, color('#3a2a6a', 0.8)],
      [0.8, color('#080a1c')],
    ],
  });

const scenes = [places.meadow, places.lake, places.arctic, places.desert, places.cloudSea, places.moon, street];

/** A place without people, as PNG: meadow, lake, snow, desert, clouds, moon or street, in this order from seed 0. */
export async function drawScene(seed: number, size: Size): Promise<Buffer> {
  const scene = scenes[seed % scenes.length] as (typeof scenes)[number];
  const view = seed < scenes.length ? {} : { seed: Math.floor(seed / scenes.length) + 1 };
  return finish(scene(size, view)).toSharp().removeAlpha().png().toBuffer();
}
