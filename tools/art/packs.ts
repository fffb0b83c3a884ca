import { BlobWriter, TextReader, Uint8ArrayReader, ZipWriter } from '@zip.js/zip.js';
import sharp, { type Sharp } from 'sharp';
import type { Pack } from './covers/stickers.ts';

/** The same files give the same archive, whenever it is made. */
const made = new Date('2026-01-01T00:00:00Z');

/** A pack as the app unpacks it: its pictures, and "metadata.json" with the place of each. */
export async function packZip(code: string, { width, height, pieces }: Pack): Promise<Uint8Array> {
  const zip = new ZipWriter(new BlobWriter('application/zip'), { lastModDate: made, extendedTimestamp: false });
  const children: object[] = [];
  for (const [name, { draw, rect, isFrame }] of Object.entries(pieces)) {
    const picture = await draw({ width: rect[2], height: rect[3] });
    const png = await picture.toSharp().png({ palette: true, quality: 90, effort: 8 }).toBuffer();
    await zip.add(`${name}.png`, new Uint8ArrayReader(png));
    children.push({ id: `${code}-${name}`, name, rect, image: `${name}.png`, type: isFrame ? 'FRAME' : 'STICKER' });
  }
  const layout = { id: code, templateCode: code, version: '1', width, height, children };
  await zip.add('metadata.json', new TextReader(JSON.stringify(layout)));
  return new Uint8Array(await (await zip.close()).arrayBuffer());
}

/** What a pack looks like in the editor's list: its pictures on a small photo. */
export async function packCover({ width, height, pieces }: Pack, photo: string): Promise<Sharp> {
  const layers = await Promise.all(
    Object.values(pieces).map(async ({ draw, rect: [left, top, wide, tall] }) => ({
      input: await (await draw({ width: wide, height: tall })).toSharp().png().toBuffer(),
      left,
      top,
    })),
  );
  const dressed = await sharp(photo).resize(width, height, { fit: 'cover' }).composite(layers).png().toBuffer();
  return sharp(dressed).resize(240, 240, { fit: 'cover', position: 'right top' });
}
