import sharp from 'sharp';
import { expect, it } from 'vitest';
import { type Face, findFaces } from '../base/faces.ts';
import { readPhoto } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import { clothed } from './clothed.ts';
import { mattHair } from './hair.ts';
import { partsIn } from './study.ts';

it('gives brown clothes that would be drawn as bare skin another colour, and leaves skin alone', async () => {
  const photo = await readPhoto(await sharp('tools/assets/photos/astronaut.webp').flatten().png().toBuffer(), 512);
  const [face] = (await findFaces(photo)) as [Face];
  const mask = new Float32Array(photo.width * photo.height).fill(1);
  for (let at = 0; at < photo.data.length; at += 3) {
    const [red = 0, , blue = 0] = photo.data.subarray(at, at + 3);
    if (red > 90 && red > 1.9 * blue) photo.data.set([0.8 * red, 0.54 * red, 0.36 * red], at);
  }
  const people = { photo, mask, faces: [] };
  const { data } = clothed(people, await partsIn(people, people)).photo;
  const at = (x: number, y: number) => {
    const place = (Math.round(y) * photo.width + Math.round(x)) * 3;
    return [data, photo.data].map((one) => (one[place + 2] as number) - (one[place] as number)) as [number, number];
  };
  const [blue, brown] = at(80, 400);
  expect(blue).toBeGreaterThan(20);
  expect(brown).toBeLessThan(-20);
  const [own, before] = at((face.left + face.right) / 2, (face.top + face.bottom) / 2);
  expect(own).toBe(before);
});

it.each([
  ['pale light on black hair goes', [26, 22, 20], [225, 222, 215], 57],
  ['a fair lock in dark hair stays', [46, 34, 26], [196, 140, 84], 149],
  ['a white side of grey hair comes closer to the rest', [150, 150, 150], [235, 235, 235], 181],
] as const)('%s', (_, hair, spot, expected) => {
  const data = new Uint8ClampedArray(60 * 60 * 3);
  for (let at = 0; at < 3600; at++) data.set(at % 60 > 24 && at % 60 < 36 ? spot : hair, at * 3);
  const face = { left: 0, right: 60 } as Face;
  const matt = mattHair({ data, width: 60, height: 60 }, new Float32Array(3600).fill(1), [face]);
  expect(lightness(matt.data, (30 * 60 + 30) * 3)).toBeCloseTo(expected, -1);
});
