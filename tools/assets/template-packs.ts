import { TextReader, Uint8ArrayReader, Uint8ArrayWriter, ZipWriter } from '@zip.js/zip.js';
import sharp from 'sharp';
import { spark } from './logo.ts';
import { type AssetFile, encode, svgPage } from './picture.ts';

type Rect = [left: number, top: number, width: number, height: number];

const gold = `<defs><linearGradient id="gold" x1="0" y1="0" x2="1" y2="1">
  <stop stop-color="#FFF6D8"/><stop offset="1" stop-color="#FFC46B"/></linearGradient></defs>`;
const glow = `<filter id="glow" x="-40%" y="-40%" width="180%" height="180%">
  <feDropShadow dx="0" dy="0" stdDeviation="2.500" flood-color="#FF9D3C" flood-opacity=".7"/></filter>`;
const stars = (...places: [x: number, y: number, r: number][]) =>
  `${gold}${glow}<g fill="url(#gold)" filter="url(#glow)">${places.map(([x, y, r]) => `<path d="${spark(x, y, r)}"/>`).join('')}</g>`;

/** Decorations by file name, each in a box of 100 x 100. */
const stickers: Record<string, string> = {
  'stars-left.png': stars([34, 38, 28], [74, 22, 13], [66, 74, 18], [22, 84, 9]),
  'stars-right.png': stars([64, 60, 28], [24, 40, 15], [36, 84, 10], [82, 18, 10]),
};

/** The decorations that the picture editor starts with: for wide photos and for tall ones. */
const packs = [
  { code: '10000', height: 1000, left: [40, 40, 230, 230], right: [730, 730, 230, 230] },
  { code: '10001', height: 1333, left: [40, 50, 260, 260], right: [700, 1020, 260, 260] },
] satisfies { code: string; height: number; left: Rect; right: Rect }[];

const sticker = (image: string, rect: Rect) => ({ id: image, type: 'STICKER', image, rect });

export const templatePackFiles: AssetFile[] = packs.map(({ code, height, left, right }) => ({
  path: `template/local_template00_${code}.zip`,
  async make() {
    const children = [sticker('stars-left.png', left), sticker('stars-right.png', right)];
    const layout = { id: code, templateCode: code, width: 1000, height, children };
    // The same date in every run, so that the file only changes when its content does.
    const writer = new ZipWriter(new Uint8ArrayWriter(), { lastModDate: new Date(2026, 0, 1), useWebWorkers: false });
    await writer.add('metadata.json', new TextReader(JSON.stringify(layout)));
    for (const [name, body] of Object.entries(stickers)) {
      const page = svgPage({ body, viewBox: '0 0 100 100', width: 390, height: 390 });
      const drawn = await encode(name, sharp(Buffer.from(page)), 100);
      await writer.add(name, new Uint8ArrayReader(new Uint8Array(drawn)), { level: 0 });
    }
    return Buffer.from(await writer.close());
  },
}));
