import { BlobWriter, TextReader, Uint8ArrayReader, ZipWriter } from '@zip.js/zip.js';
import sharp, { type OverlayOptions, type Sharp } from 'sharp';
import type { Size } from '../../server/art/kit/picture.ts';
import type { Pack, Piece } from './decorations/packs.ts';

/** The same files give the same archive, whenever it is made. */
const made = new Date('2026-01-01T00:00:00Z');

const hasFrame = ({ pieces }: Pack) => Object.values(pieces).some(({ isFrame }) => isFrame);

/**
 * A pack as the app unpacks it: its pictures, and "metadata.json" with the place of each. The pixels of a frame are the
 * layout's units; what lies on a photo without one has more, since photos are larger than the layout.
 */
export async function packZip(code: string, pack: Pack): Promise<Uint8Array> {
  const zip = new ZipWriter(new BlobWriter('application/zip'), { lastModDate: made, extendedTimestamp: false });
  const children: object[] = [];
  for (const [name, { draw, rect, isFrame, isLocked }] of Object.entries(pack.pieces)) {
    const image = `${name}.webp`;
    if (draw) {
      const scale = hasFrame(pack) ? 1 : 3;
      const picture = await draw({ width: rect[2] * scale, height: rect[3] * scale });
      const file = await picture.toSharp().webp({ quality: 86, alphaQuality: 90, effort: 6 }).toBuffer();
      await zip.add(image, new Uint8ArrayReader(new Uint8Array(file)), { level: 0 });
    }
    const type = isFrame ? 'FRAME' : 'STICKER';
    const look = { ...(draw ? { image } : { origin: true }), ...(isLocked && { locked: true }) };
    children.push({ id: `${code}-${name}`, name, rect, type, ...look });
  }
  const { width, height } = pack;
  const layout = { id: code, templateCode: code, version: '1', width, height, children };
  await zip.add('metadata.json', new TextReader(JSON.stringify(layout)));
  return new Uint8Array(await (await zip.close()).arrayBuffer());
}

const cell = 240;

/** What a pack looks like in the editor's list: a small photo that wears it, in its own shape. */
export async function packCover({ width, height, pieces }: Pack, photo: string): Promise<Sharp> {
  // The face lies above the middle.
  const cut = (size: Size) =>
    sharp(photo).resize({ ...size, fit: 'cover', position: size.width > size.height ? 'centre' : 'top' });
  const layer = async ({ draw, rect: [left, top, wide, tall] }: Piece): Promise<OverlayOptions> => {
    const size = { width: wide, height: tall };
    const picture = draw ? (await draw(size)).toSharp() : cut(size);
    return { input: await picture.png().toBuffer(), left, top };
  };
  const layers = await Promise.all(Object.values(pieces).map(layer));
  const dressed = await cut({ width, height }).composite(layers).png().toBuffer();
  const scale = (cell - 16) / Math.max(width, height);
  const [wide, tall] = [Math.round(width * scale), Math.round(height * scale)];
  const corners = Buffer.from(`<svg><rect width="${wide}" height="${tall}" rx="14"/></svg>`);
  const small = await sharp(dressed).resize(wide, tall).png().toBuffer();
  const rounded = await sharp(small)
    .composite([{ input: corners, blend: 'dest-in' }])
    .png()
    .toBuffer();
  const ground = { width: cell, height: cell, channels: 4, background: '#0000' } as const;
  return sharp({ create: ground }).composite([{ input: rounded }]);
}
