/*
 * Runs a drawn head through the calming of its hair and then the strands, which work on the calmed
 * photo and mask. The same head with no hair marked must come out with its mask unchanged.
 */
import { expect, it } from 'vitest';
import { withCalmHair } from './calm-hair.ts';
import { withStrands } from './strands.ts';

const size = 300;
const [centre, radius] = [150, 90];
const farOf = (at: number) => Math.hypot((at % size) - centre, Math.floor(at / size) - centre);
const at = (x: number, y: number) => y * size + x;

/** Dark hair all around a face, with a greenish rim of the old wall, and a veil of that wall beside it. */
function head(hasHair: boolean) {
  const count = size * size;
  const [mask, locks, data] = [new Float32Array(count), new Float32Array(count), new Uint8ClampedArray(count * 3)];
  for (let pixel = 0; pixel < count; pixel++) {
    const far = farOf(pixel);
    const isVeil = pixel % size > 255 && pixel % size < 275 && Math.abs(Math.floor(pixel / size) - centre) < 10;
    mask[pixel] = far < radius ? 1 : isVeil ? 0.6 : 0;
    locks[pixel] = hasHair ? (mask[pixel] as number) : 0;
    // The outer 4 pixels of the head have the wall's colour at full cover, so the mask alone can't
    // tell that rim from hair.
    data.set(far < radius - 4 ? [60, 40, 30] : [150, 190, 150], pixel * 3);
  }
  const face = { left: 100, right: 200, top: 90, bottom: 210, points: [], score: 1, roll: 0 };
  return { photo: { data, width: size, height: size }, mask, faces: [face], marks: { locks } };
}

it('leaves neither a rim nor a veil of the old wall at hair, and gives it fine hairs', async () => {
  const calm = withCalmHair(head(true));
  // This is 87 from the centre, past the 86 where the hair's colour ends but still inside the
  // mask's 90.
  const rim = at(centre + radius - 3, centre) * 3;
  const [red, green] = [calm.photo.data[rim] as number, calm.photo.data[rim + 1] as number];
  expect(green).toBeLessThan(red);
  expect(red).toBeLessThan(90);
  expect(calm.mask[at(265, centre)]).toBeLessThan(0.05);
  expect(calm.mask[at(centre, centre)]).toBe(1);

  const { mask, photo } = await withStrands(calm);
  // Whatever is covered past the head's outline must be new hairs. A veil left over would be
  // counted here too, and its green of 190 would fail the limit of 110 below.
  const beyond = Array.from(mask.keys()).filter((pixel) => farOf(pixel) > radius + 2 && (mask[pixel] as number) > 0.1);
  expect(beyond.length).toBeGreaterThan(20);
  for (const pixel of beyond) expect(photo.data[pixel * 3 + 1]).toBeLessThan(110);
});

it('leaves a bald head as it is', async () => {
  const bald = head(false);
  // The veil beside the head has to stay as well, since the whole mask is compared.
  const { mask } = await withStrands(withCalmHair(bald));
  expect(mask).toEqual(bald.mask);
});
