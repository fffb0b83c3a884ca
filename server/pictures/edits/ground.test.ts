import { describe, expect, it } from 'vitest';
import { drawnMask, type Photo, toSharp } from '../base/photo.ts';
import { skyBehind } from './skyline.ts';
import { softGround } from './soft-ground.ts';

const size = { width: 480, height: 360 };
const painted = (lightAt: (x: number, y: number) => number): Photo => ({
  ...size,
  data: Uint8ClampedArray.from({ length: size.width * size.height * 3 }, (_, at) => {
    const spot = Math.floor(at / 3);
    return lightAt(spot % size.width, Math.floor(spot / size.width));
  }),
});
const ground = new Float32Array(size.width * size.height).fill(1);

describe('the ground behind a gap', () => {
  const hole = drawnMask('<rect x="180" y="60" width="110" height="220"/>', size);

  it('has a ridge that goes on from one side to the other', async () => {
    const ridge = (x: number) => 130 + x / 6;
    const photo = painted((x, y) => (y < ridge(x) ? 205 : 60 + ((x * 7919 + y * 104729) % 17)));
    const sky = await skyBehind(photo, await hole, ground);
    for (const x of [200, 235, 270]) {
      const top = Array.from({ length: size.height }, (_, y) => sky?.[y * size.width + x]).indexOf(0);
      expect(Math.abs(top - ridge(x))).toBeLessThan(6);
    }
  });

  it('has none beside a house', async () => {
    const photo = painted((x, y) => (y < (x < 235 ? 230 : 80) ? 205 : 60));
    expect(await skyBehind(photo, await hole, ground)).toBeUndefined();
  });

  it('is as soft as what is seen of it', async () => {
    const sharp = painted((x, y) => 40 + ((Math.floor(x / 9) * 31 + Math.floor(y / 9) * 57) % 5) * 40);
    const { data } = await toSharp(sharp).blur(7).raw().toBuffer({ resolveWithObject: true });
    expect(await softGround(sharp, await hole, ground)).toBeUndefined();
    expect(
      (await softGround({ ...size, data: Uint8ClampedArray.from(data) }, await hole, ground))?.radius,
    ).toBeGreaterThan(1);
  });
});
