import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { drawnMask, type Mask, type Photo } from '../base/photo.ts';
import { Refusal } from '../order.ts';
import type { Brief } from '../recipe.ts';
import { findRecipe } from '../recipes.ts';
import { UserPhoto } from '../user-photo.ts';

const data = mkdtempSync(join(tmpdir(), 'edits-'));
beforeAll(() => {
  process.env.BACKEND_DATA = data;
});
afterAll(() => rmSync(data, { recursive: true }));

const photoOf = (name: string) => UserPhoto.open(`tools/assets/photos/${name}.webp`);
const camera = { left: 330, top: 90, width: 60, height: 50 };
const painted: Brief['mask'] = (size) =>
  drawnMask(`<rect x="${camera.left}" y="${camera.top}" width="${camera.width}" height="${camera.height}"/>`, size);

async function make(photo: UserPhoto, row: string, more: Partial<Brief> = {}): Promise<Photo> {
  const wishes = { template: Number(row) || 0, prompt: '', strength: 0.5, others: [], variant: 0, seed: 1 };
  return (await findRecipe(row))({ ...wishes, photo, ...more });
}

/** How many pixels differ inside and outside a mask. */
function differences(a: Photo, b: Photo, mask: Mask): [inside: number, outside: number] {
  const found: [number, number] = [0, 0];
  for (const [at, cover] of mask.entries()) {
    const differs = [0, 1, 2].some((part) => a.data[at * 3 + part] !== b.data[at * 3 + part]);
    if (differs) found[cover > 0 ? 0 : 1]++;
  }
  return found;
}

describe('edits', { timeout: 60_000 }, () => {
  it.each([
    ['30004', ''],
    ['/image/inpaint', 'a cat'],
    ['/image/inpaint', 'the sea at night'],
    ['/image/inpaint', 'red'],
  ])('%s with "%s" changes only what was painted over', async (row, prompt) => {
    const user = await photoOf('camera');
    const photo = await user.at();
    const [inside, outside] = differences(
      photo,
      await make(user, row, { mask: painted, prompt }),
      (await painted?.(photo)) as Mask,
    );
    expect(inside).toBeGreaterThan(500);
    expect(outside).toBe(0);
  });

  it.each([
    ['30004', {}],
    ['30004', { mask: async ({ width, height }) => new Float32Array(width * height).fill(1) }],
    ['/image/inpaint', { prompt: 'a cat' }],
    ['/image/inpaint', { prompt: 'hm', mask: painted }],
    ['30006', { prompt: 'a beach' }],
  ] satisfies [string, Partial<Brief>][])('%s refuses what gives it nothing to do', async (row, more) => {
    await expect(make(await photoOf('coffee'), row, more)).rejects.toThrow(Refusal);
  });

  it('chat edit follows two wishes, and cuts only when asked to', async () => {
    const user = await photoOf('coffee');
    const { width, height } = await user.at(2048);
    const [whole, square] = [
      await make(user, '30009', { prompt: 'black and white' }),
      await make(user, '60018', { prompt: 'black and white, cut it square' }),
    ];
    expect([whole.width, whole.height]).toEqual([width, height]);
    expect([square.width, square.height]).toEqual([height, height]);
    expect(square.data[0]).toBe(square.data[2]);
  });

  it("chat edit says on the picture what it can't do", async () => {
    const user = await photoOf('coffee');
    const photo = await user.at(2048);
    const made = await make(user, '30009', { prompt: 'add an elephant' });
    const half = Float32Array.from({ length: photo.width * photo.height }, (_, at) =>
      Number(at > photo.data.length / 6),
    );
    const [below, above] = differences(photo, made, half);
    expect(below).toBeGreaterThan(1000);
    expect(above).toBe(0);
  });
});
