import { expect, it } from 'vitest';
import { cutSides, framed } from './frame.ts';

it('takes whoever stands from above the knees, but not so that a child beside them has no body', async () => {
  const [width, height] = [720, 960];
  const photo = { data: new Uint8ClampedArray(width * height * 3).fill(120), width, height };
  const face = (left: number, top: number, tall: number) => {
    return { left, top, right: left + tall * 0.8, bottom: top + tall, points: [], score: 1, roll: 0 };
  };
  const isTall = (x: number, y: number) => x > 270 && x < 450 && y > 180 && y < 870;
  const isChild = (x: number, y: number) => x > 456 && x < 540 && y > 585 && y < 870;
  const standing = (...isThere: ((x: number, y: number) => boolean)[]) =>
    new Float32Array(width * height).map((_, at) =>
      Number(isThere.some((isIn) => isIn(at % width, Math.floor(at / width)))),
    );
  const close = { zoom: 1, isClose: true };
  const alone = { photo, mask: standing(isTall), faces: [face(324, 210, 84)] };
  const both = { photo, mask: standing(isTall, isChild), faces: [face(324, 210, 84), face(468, 600, 60)] };
  const near = await framed(alone, photo, close);
  expect([cutSides(near.mask, photo).bottom, cutSides(near.mask, photo).top]).toEqual([true, false]);
  expect(cutSides((await framed(both, photo, close)).mask, photo).bottom).toBe(false);
});

it('keeps all of a group in the picture, also whoever looks aside and so has no face', async () => {
  const side = 600;
  const photo = { data: new Uint8ClampedArray(side * side * 3).fill(120), width: side, height: side };
  const face = (left: number) => ({ left, top: 110, right: left + 50, bottom: 170, points: [], score: 1, roll: 0 });
  const isThere = (x: number, y: number) => y > 90 && [60, 250, 400].some((left) => x > left && x < left + 90);
  const mask = new Float32Array(side * side).map((_, at) => Number(isThere(at % side, Math.floor(at / side))));
  const group = { photo, mask, faces: [face(270), face(420)] };
  for (const size of [photo, { width: 600, height: 800 }]) {
    const near = await framed(group, size, { zoom: 1, isClose: true });
    expect(cutSides(near.mask, near.photo)).toEqual({ left: false, right: false, top: false, bottom: true });
  }
});

it('leaves somebody from close by as much neck and chest as the photo has', async () => {
  const [width, height] = [720, 576];
  const photo = { data: new Uint8ClampedArray(width * height * 3).fill(120), width, height };
  const points = Array.from({ length: 468 }, (): [number, number, number] => [385, 335, 0]);
  const isThere = (x: number, y: number) => (y > 50 && x > 230 && x < 540) || (y > 500 && x > 100);
  const mask = new Float32Array(width * height).map((_, at) => Number(isThere(at % width, Math.floor(at / width))));
  const faces = [{ left: 270, top: 190, right: 500, bottom: 480, points, score: 1, roll: 0 }];
  for (const size of [photo, { width: 600, height: 800 }]) {
    const near = await framed({ photo, mask, faces }, size, { zoom: 1.12, isClose: true });
    const { bottom = 0 } = near.faces[0] ?? {};
    expect((size.height - bottom) / size.height).toBeGreaterThan(0.16);
  }
});
