import { BlobWriter, TextReader, ZipWriter } from '@zip.js/zip.js';
import { beforeEach, expect, test, vi } from 'vitest';
import { files } from '../platform/files';
import { ResourcePackService } from './resource-packs';

const fetched = vi.spyOn(window, 'fetch');

beforeEach(async () => {
  await files.remove('/cache/res', { recursive: true }).catch(() => undefined);
  fetched.mockReset();
});

async function zip(content: Record<string, string>): Promise<Blob> {
  const writer = new ZipWriter(new BlobWriter());
  for (const [name, text] of Object.entries(content)) await writer.add(name, new TextReader(text));
  return writer.close();
}
const good = () => zip({ 'metadata.json': '{"id": "1"}', 'pictures/sun.txt': 'sun' });
const broken = async () => new Blob([(await good()).slice(0, 90)]);

const pack = { code: '1', name: '../Party', resourceUrl: 'https://a.example/1.zip', coverImageUrl: '' };
/** Each archive answers one request; the last one answers all others. */
function serve(...archives: Blob[]): void {
  for (const archive of archives) fetched.mockImplementationOnce(async () => new Response(archive));
  fetched.mockImplementation(async () => new Response(archives.at(-1) ?? null));
}
const stored = async () => (await files.list('/cache/res')).map(({ name }) => name);

test('loads a pack once, for all who ask, and finds it again after a restart', async () => {
  serve(await good());
  const service = new ResourcePackService();
  const [layout, same] = await Promise.all([service.load(pack), service.load({ ...pack })]);
  expect(same).toBe(layout);
  expect(layout?.content).toEqual({ id: '1' });
  expect(await files.readText(`${layout?.folder}/pictures/sun.txt`)).toBe('sun');
  expect(await new ResourcePackService().load(pack)).toEqual(layout);
  expect(fetched).toHaveBeenCalledOnce();
  expect(await stored()).toHaveLength(1);
});

test('tries a damaged pack once more', async () => {
  serve(await broken(), await good());
  expect(await new ResourcePackService().load(pack)).toBeDefined();
});

test.each([
  ['is damaged', broken],
  ['has a file that leads outside', () => zip({ 'metadata.json': '{}', '../outside.txt': 'x' })],
  ['has no layout', () => zip({ 'sun.txt': 'sun' })],
  ['has a layout that is no object', () => zip({ 'metadata.json': '[]' })],
])('leaves nothing of a pack that %s', async (_, make) => {
  serve(await make());
  const service = new ResourcePackService();
  expect(await service.load(pack)).toBeUndefined();
  expect(await stored()).toEqual([]);
  expect(await files.exists('/cache/outside.txt')).toBe(false);
  serve(await good());
  expect(await service.load(pack)).toBeDefined();
});

test('installs each built-in pack by itself, and anew when it is not complete', async () => {
  await files.write('/cache/res/100001/left-over.txt', 'x');
  const archive = await good();
  fetched.mockImplementation(async (address) =>
    String(address).includes('10001') ? new Response(null, { status: 404 }) : new Response(archive),
  );
  const service = new ResourcePackService();
  await service.installBundledTemplates();
  expect([...service.builtIn.keys()]).toEqual(['10000']);
  expect(await files.exists('/cache/res/100001/left-over.txt')).toBe(false);
});
