import { beforeEach, expect, test, vi } from 'vitest';
import { files } from '../platform/files';
import { type GalleryItem, newGalleryItem } from './gallery-item';
import { type Gallery, GalleryStore } from './gallery-store';

const folder = '/data/.storage';
const path = `${folder}/47616c6c65727944617461.store`;

beforeEach(() => files.remove('/data', { recursive: true }).catch(() => undefined));

const galleryOf = (items: GalleryItem[]): Gallery => ({
  items: new Map(items.map((item) => [item.id ?? '', item])),
  orders: [],
});
const works = (count: number) =>
  Array.from({ length: count }, (_, index) => newGalleryItem({ id: `id "${index}"`, modelName: `Work ${index}` }));

test('a work is written as it was read, with what the backend has not taken yet', async () => {
  const item = {
    id: 'a',
    render_conf_data: [{ model_id: '30013' }],
    op: '/data/.images/a.jpg',
    tp: null,
    tu: null,
    cp: '/data/.images/a.jpg',
    target_cp: null,
    ow: 720,
    oh: 1280,
    od: 0,
    contains_audio: false,
    sc: 1,
    ps: { ps: 0.5, il: 0, ts: 12, m_ts: -1, extra: { status: 'RENDERING', taskIndex: 2 } },
    ca: 1_767_225_600_000,
    md: 'Text to video',
    from: 'CREATE',
    draw_type: 'text2-video',
    extra: { pp: 'A lighthouse', op: null },
    is_read: false,
  };
  const order = { order_id: 'b', length: 8, hd: false, music_url: null, item: { ...item, id: null } };
  const text = JSON.stringify({ version: 3, items: { a: item }, orders: [order] });
  await files.write(path, text);
  const store = new GalleryStore();
  const gallery = await store.load();
  await store.save(() => gallery);
  expect(await files.readText(path)).toBe(text);
});

test.each([
  ['the file', ''],
  ['the one before it', '.earlier'],
])('a work that can not be read costs no other, and %s is copied before it is lost', async (_, ending) => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const text = '{"items":{"a":{"md":"A","ps":{"ps":0.5}},"b":{},"c":{"md":"C","draw_type":"film"},"d":{"md":"D"}}}';
  await files.write(path + ending, text);
  const store = new GalleryStore();
  const gallery = await store.load();
  expect([...gallery.items.keys()]).toEqual(['a', 'd']);
  expect(gallery.items.get('a')?.progress).toMatchObject({ progress: 0.5, inLine: 0, secondsLeft: 0 });
  await store.save(() => gallery);
  await store.save(() => gallery);
  const copies = (await files.list(folder)).filter(({ name }) => name.includes('damaged'));
  expect(await Promise.all(copies.map(({ name }) => files.readText(`${folder}/${name}`)))).toEqual([text]);
  log.mockRestore();
});

test('many works are written whole after each change, also by a later run', async () => {
  const warn = vi.spyOn(console, 'warn');
  let items = works(250);
  let store = new GalleryStore();
  const saveAndRead = async () => {
    await store.save(() => galleryOf(items));
    return [...(await new GalleryStore().load()).items.values()];
  };
  expect(await saveAndRead()).toEqual(items);

  store = new GalleryStore();
  items = [...(await store.load()).items.values()];
  items = items.map((item, index) => (index === 7 ? { ...item, isRead: true } : item));
  expect(await saveAndRead()).toEqual(items);
  items = [newGalleryItem({ id: 'new', modelName: 'New' }), ...items.slice(0, 100), ...items.slice(101)];
  expect(await saveAndRead()).toEqual(items);
  items = items.slice(200);
  expect(await saveAndRead()).toEqual(items);
  items = [...works(300), ...items];
  expect(await saveAndRead()).toEqual([...new Map(items.map((item) => [item.id, item])).values()]);
  expect(warn).not.toHaveBeenCalled();
});

test('no work is lost when the worker that keeps their texts has died', async () => {
  const started: Worker[] = [];
  class NotedWorker extends Worker {
    constructor(...about: ConstructorParameters<typeof Worker>) {
      super(...about);
      started.push(this);
    }
  }
  vi.stubGlobal('Worker', NotedWorker);
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const store = new GalleryStore();
  const items = works(250);
  await store.save(() => galleryOf(items));
  started[0]?.dispatchEvent(new ErrorEvent('error'));
  items[7] = newGalleryItem({ id: items[7]?.id, modelName: 'Changed' });
  await store.save(() => galleryOf(items));
  expect([...(await new GalleryStore().load()).items.values()]).toEqual(items);
  expect(started).toHaveLength(2);
  warn.mockRestore();
  vi.unstubAllGlobals();
});

test('saves that come together share a write, and the last state stays', async () => {
  const write = vi.spyOn(files, 'write');
  const store = new GalleryStore();
  let count = 0;
  const saves = Array.from({ length: 20 }, async () => {
    count++;
    await store.save(() => galleryOf(works(count)));
  });
  await Promise.all(saves);
  expect((await new GalleryStore().load()).items.size).toBe(20);
  expect(write.mock.calls.length).toBeLessThan(3);
  write.mockRestore();
});
