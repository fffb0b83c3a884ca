import { finish } from './kit/finish.ts';
import type { Size } from './kit/picture.ts';
import { daylight, type Lighting, type Person, type Place, paintPerson } from './people/person.ts';

/** A lit person on a transparent ground, as PNG. Without a place, the head and the chest fill the picture. */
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
