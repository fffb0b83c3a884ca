import { describe, expect, it } from 'vitest';
import type { Size } from '../../art/kit/picture.ts';
import { filling } from './fill.ts';
import { outlineLeft } from './fill-outline.ts';
import { kindsOf } from './kinds.ts';
import { drawnMask, type Photo } from './photo.ts';
import { neighbours, partedIn } from './seams.ts';

const size: Size = { width: 240, height: 180 };
const painted = (colourAt: (x: number, y: number) => readonly [number, number, number]): Photo => {
  const data = new Uint8ClampedArray(size.width * size.height * 3);
  for (let at = 0; at < data.length / 3; at++) data.set(colourAt(at % size.width, Math.floor(at / size.width)), at * 3);
  return { ...size, data };
};
const rect = (x: number, y: number, width: number, height: number) =>
  drawnMask(`<rect x="${x}" y="${y}" width="${width}" height="${height}"/>`, size);
const grain = (x: number, y: number) => ((x * 7919 + y * 104729) % 17) - 8;

describe('filling', () => {
  it('sees the ghost of somebody, but not leaves that go on', async () => {
    const hole = new Uint8Array(await rect(95, 40, 40, 90));
    const ground = new Uint8Array(hole.length).fill(1);
    const leaves = (x: number, y: number) => 100 + 50 * Math.sin(x / 9) * Math.cos(y / 11) + grain(x, y);
    const left = (ghost: number) => {
      const photo = painted((x, y) => {
        const light = leaves(x, y) + (hole[y * size.width + x] ? ghost : 0);
        return [light, light, light];
      });
      return outlineLeft(photo, hole, ground, size.width);
    };
    expect(await left(0)).toBeLessThan(0.65);
    expect(await left(60)).toBeGreaterThan(0.82);
  });

  it('lets the lines on both sides go on', async () => {
    const photo = painted((x, y) => {
      const off = grain(x, y);
      return y < 70 ? [150 + off, 190 + off, 230 + off] : y < 78 ? [40, 40, 40] : [120 + off, 100 + off, 70 + off];
    });
    const hole = await rect(95, 30, 45, 120);
    const torn = { ...photo, data: photo.data.map((value, at) => (hole[Math.floor(at / 3)] ? 255 : value)) };
    const { photo: whole, doubt } = await filling(torn, hole);
    const off = whole.data.reduce((sum, value, at) => sum + Math.abs(value - (photo.data[at] as number)), 0);
    expect(off / 3 / 45 / 120).toBeLessThan(14);
    expect(doubt).toBeLessThan(0.6);
  });

  it('puts no skin where cloth was', async () => {
    const isCloth = (x: number, y: number) => x > 150 && y > 30;
    const photo = painted((x, y) => (isCloth(x, y) ? [50, 70 + grain(x, y), 150] : [214, 168 + grain(x, y), 140]));
    // A badge on the cloth's edge, in the colour of the skin beside it.
    const hole = await rect(150, 60, 50, 50);
    for (const at of hole.keys()) if (hole[at]) photo.data.set([214, 170, 140], at * 3);
    const everywhere = new Float32Array(hole.length).fill(1);
    const clothes = everywhere.map((_, at) => Number(isCloth(at % size.width, Math.floor(at / size.width))));
    const skin = clothes.map((value) => 1 - value);
    const none = new Float32Array(hole.length);
    const kinds = kindsOf(everywhere, { clothes, skin, hair: none }, hole, size.width);
    const { data } = (await filling(photo, hole, kinds)).photo;
    const inside = await rect(156, 62, 42, 46);
    expect(inside.some((cover, at) => cover > 0 && (data[at * 3] as number) > 120)).toBe(false);
  });

  it('doubts what is made up before something that is seen only once', async () => {
    const photo = painted((x, y) => {
      const spot = Math.floor(x / 24) * 31 + Math.floor(y / 20) * 57;
      return [(spot * 83) % 256, (spot * 151) % 256, (spot * 211) % 256];
    });
    expect((await filling(photo, await rect(70, 40, 100, 100))).doubt).toBeGreaterThan(1);
  });
});

it('parts pixels along the cheapest line', () => {
  const [w, h] = [3, 3];
  const chance = (turn: number, most: number) => Math.floor((((turn * 7919 + 13) * 104729) % 10007) / (10007 / most));
  for (let round = 0; round < 40; round++) {
    const beside = neighbours([...Array(w * h).keys()], w, w * h);
    const bonds = Int32Array.from(beside, (next, turn) => (next < 0 ? 0 : chance(round * 97 + turn, 8)));
    const cost = Int32Array.from({ length: w * h }, (_, at) => chance(round * 61 + at * 5, 21) - 10);
    const priceOf = (isOver: (at: number) => boolean) => {
      let price = 0;
      for (const [at, own] of cost.entries()) if (isOver(at) === own > 0) price += Math.abs(own);
      for (const [turn, next] of beside.entries())
        if (next >= 0 && !isOver(turn >> 2) && isOver(next)) price += bonds[turn] as number;
      return price;
    };
    const all = Array.from({ length: 1 << (w * h) }, (_, bits) => priceOf((at) => ((bits >> at) & 1) === 1));
    const parted = partedIn(beside, bonds.slice(), cost.slice());
    expect(priceOf((at) => parted[at] === 1)).toBe(Math.min(...all));
  }
});
