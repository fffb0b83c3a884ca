import { beforeEach, expect, test, vi } from 'vitest';
import { plainPicture } from '../../../tests/picture';
import { until } from '../../common/signals';
import type { PackLayout } from '../../net/resource-packs';
import { files } from '../../platform/files';
import { DecorateState } from './decorate-state';
import type { DecorateServices } from './services';

const folder = '/cache/packs';
const piece = (type: string, image: string) => ({ type, image, rect: [0, 0, 50, 50] });
/** What lies in the packs, by their codes. */
const layouts: Record<string, PackLayout> = Object.fromEntries(
  Object.entries({
    '10000': [piece('STICKER', 'small.png'), piece('STICKER', 'small.png')],
    framed: [piece('STICKER', 'small.png'), piece('FRAME', 'square.png')],
    damaged: [piece('STICKER', 'small.png'), piece('STICKER', 'absent.png')],
  }).map(([code, children]) => [code, { folder, content: { width: 100, height: 100, children } }]),
);
const packOf = (code: string) => ({ code, name: code, resourceUrl: code, coverImageUrl: '' });

beforeEach(async () => {
  await files.write('/cache/photo.png', await plainPicture(400, 200));
  await files.write(`${folder}/small.png`, await plainPicture(50, 50));
  await files.write(`${folder}/square.png`, await plainPicture(100, 100));
});

function open(changes: Partial<DecorateServices> = {}) {
  const tellMissing = vi.fn();
  const services: DecorateServices = {
    packs: async () => Object.keys(layouts).map(packOf),
    stickers: async () => [],
    builtIn: () => undefined,
    load: async ({ code }) => layouts[code],
    loadSticker: async () => `${folder}/small.png`,
    findFace: async () => undefined,
    write: async (result) => `${result.width} x ${result.height}`,
    tellMissing,
    ...changes,
  };
  const state = new DecorateState({ photo: '/cache/photo.png', artwork: undefined, modelId: 1 }, services);
  const worn = () => {
    const { stickers = [], frame } = state.editor.requestEditorSnapshot() ?? {};
    return [stickers.length, frame !== undefined];
  };
  return { state, worn, tellMissing };
}

/** A photo that already has what it begins with. */
async function openDressed(changes: Partial<DecorateServices> = {}) {
  const page = open(changes);
  await until(page.state.chosen, (code) => code === '10000');
  await until(page.state.work, (work) => work === undefined);
  return page;
}

test('a new photo gets a pack for its shape, a chosen one takes its place, and the cut is what is saved', async () => {
  const { state, worn } = await openDressed({ builtIn: (code) => layouts[code] });
  expect(worn()).toEqual([2, false]);
  await state.choose(packOf('framed'));
  expect(worn()).toEqual([1, true]);
  expect((await state.save()).path).toBe('200 x 200');
  await state.choose(undefined);
  expect(worn()).toEqual([0, false]);
});

test('of two packs that are chosen quickly only the last is put on, whichever comes first', async () => {
  let arrive = (_: PackLayout | undefined): void => undefined;
  const slow = new Promise<PackLayout | undefined>((resolve) => {
    arrive = resolve;
  });
  const { state, worn } = await openDressed({
    load: async ({ code }) => (code === 'framed' ? slow : layouts[code]),
  });
  const first = state.choose(packOf('framed'));
  await state.choose(packOf('10000'));
  arrive(layouts.framed);
  await first;
  expect([state.chosen.peek(), ...worn()]).toEqual(['10000', 2, false]);
});

test.each(['damaged', 'unknown'])(
  'a pack that is %s says so, leaves the photo as it is, and can be tried again',
  async (code) => {
    const { state, worn, tellMissing } = await openDressed();
    await state.choose(packOf(code));
    await state.choose(packOf(code));
    expect([tellMissing.mock.calls.length, state.chosen.peek(), ...worn()]).toEqual([2, '10000', 2, false]);
  },
);

test('what is chosen last is waited for; without it nothing counts as done', async () => {
  let arrive = (_: PackLayout | undefined): void => undefined;
  const load = () =>
    new Promise<PackLayout | undefined>((resolve) => {
      arrive = resolve;
    });
  const { state, worn } = await openDressed({
    builtIn: (code) => (code === '10000' ? layouts[code] : undefined),
    load,
  });
  void state.choose(packOf('framed'));
  const first = state.whenDressed();
  arrive(undefined);
  expect([await first, await state.whenDressed()]).toEqual([false, true]);
  void state.choose(packOf('framed'));
  const second = state.whenDressed();
  arrive(layouts.framed);
  expect([await second, ...worn()]).toEqual([true, 1, true]);
});

test('what could not be saved is still there', async () => {
  const { state, worn } = await openDressed({ write: () => Promise.reject(new Error('no room')) });
  await state.addSticker({ code: 'heart', imageUrl: '', rect: [0, 0, 50, 50] });
  await expect(state.save()).rejects.toThrow('no room');
  expect(worn()).toEqual([3, false]);
});
