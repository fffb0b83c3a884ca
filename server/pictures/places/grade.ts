import { type Color, clamp, linearOfByte, smooth } from '../../art/kit/color.ts';
import type { Picture } from '../../art/kit/picture.ts';
import type { Mask } from '../base/photo.ts';
import { middleOf } from '../base/planes.ts';
import { seen, shown } from '../base/seen.ts';
import type { People } from './frame.ts';
import type { Light } from './light.ts';

/** How yellow skin is in white light, beside its own light. */
const plain = 0.07;
/** More of it would make snow sand. */
const most = 0.015;

/** How warm the light is in which people were photographed, as their faces tell. */
function warmthOn({ photo, faces, mask }: People): number {
  const yellows: number[] = [];
  for (const { left, right, top, bottom } of faces)
    for (let v = 0.3; v < 0.8; v += 0.05)
      for (let u = 0.25; u < 0.76; u += 0.05) {
        const at = Math.round(top + v * (bottom - top)) * photo.width + Math.round(left + u * (right - left));
        if (!((mask[at] ?? 0) > 0.9)) continue;
        const [light, , yellow] = seen(photo.data, at * 3);
        if (light > 0.3 && light < 0.92) yellows.push(yellow / light);
      }
  return yellows.length ? clamp(2 * (middleOf(yellows) - plain), 0, most) : 0;
}

/** A place in as warm a light as people were in: golden skin in white snow is pasted in, while snow may be golden as well. */
export function inLightOf(place: Picture, people: People, light: Light): Picture {
  // Moonlight is blue.
  const warm = warmthOn(people) * smooth(0.75, 1, light.level ?? 1);
  if (warm === 0) return place;
  const grey = 0.6;
  const more = shown([grey, 0.5 * warm, warm]).map(
    (value) => (linearOfByte[Math.round(value)] as number) / grey ** 3 - 1,
  ) as unknown as Color;
  const { data } = place;
  for (let at = 0; at < data.length; at += 4) {
    // What is golden already would be orange, and a blue sky olive.
    const blue = (data[at + 2] as number) / ((data[at] as number) + 1e-6);
    const share = smooth(0.25, 0.75, blue) * smooth(3.2, 1.5, blue);
    if (share === 0) continue;
    data[at] = (data[at] as number) * (1 + more[0] * share);
    data[at + 1] = (data[at + 1] as number) * (1 + more[1] * share);
    data[at + 2] = (data[at + 2] as number) * (1 + more[2] * share);
  }
  return place;
}

/** How far what is dark takes on a place's colour, and how much of a place's light lies in its air. */
const [deep, air] = [0.8, 0.01];

/** The mean colour of what is nobody's, if enough of it is seen. */
function colourOf({ data }: Picture, people: Mask): Color | undefined {
  const sum: [number, number, number] = [0, 0, 0];
  let count = 0;
  for (let at = 0; at < people.length; at += 13) {
    if ((people[at] as number) > 0.05) continue;
    count++;
    for (let part = 0; part < 3; part++) sum[part] = (sum[part] as number) + (data[at * 4 + part] as number);
  }
  if (count * 13 < people.length * 0.05) return;
  const [red, green, blue] = sum;
  // In a green light people look ill.
  return [red / count, Math.min(green, Math.max(red, blue)) / count, blue / count];
}

/**
 * Makes one photo of people and their place, as films do: what is dark takes on the place's colour, and nothing is blacker than its air.
 * Skin is too bright for that.
 */
export function graded(picture: Picture, people: Mask): Picture {
  const place = colourOf(picture, people);
  if (!place) return picture;
  const { data } = picture;
  const bright = 0.25 * place[0] + 0.65 * place[1] + 0.1 * place[2] + 1e-4;
  const tone = place.map((value) => clamp((value + 0.01) / (bright + 0.01), 0.4, 2.5));
  const steps = 4096;
  // By the cube root of light, as the eye sees it.
  const [reds, greens, blues] = tone.map((value) =>
    Float32Array.from(
      { length: steps + 1 },
      (_, at) => value ** (deep * Math.max(0, 1 - 1.35 * Math.cbrt(at / steps))),
    ),
  ) as [Float32Array, Float32Array, Float32Array];
  const [red, green, blue] = place.map((value) => air * Math.min(value, 0.5)) as unknown as Color;
  for (let at = 0; at < data.length; at += 4) {
    const [r, g, b] = [data[at] as number, data[at + 1] as number, data[at + 2] as number];
    const step = Math.min(steps, (steps * (0.25 * r + 0.65 * g + 0.1 * b)) | 0);
    data[at] = red + (1 - red) * r * (reds[step] as number);
    data[at + 1] = green + (1 - green) * g * (greens[step] as number);
    data[at + 2] = blue + (1 - blue) * b * (blues[step] as number);
  }
  return picture;
}
