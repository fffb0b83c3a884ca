import { smooth } from '../../../art/kit/color.ts';
import type { Size } from '../../../art/kit/picture.ts';
import { layOver } from '../../base/people.ts';
import type { Photo } from '../../base/photo.ts';
import { type Seen, seen, shown, typical } from '../../base/seen.ts';
import { levels } from '../../base/tone.ts';
import { cutSides, laid, type People } from '../../places/frame.ts';
import { mirrored } from '../../places/mirrored.ts';
import { charcoal } from '../../techniques/charcoal.ts';
import { drawnOver } from '../../techniques/ground.ts';
import { flat, ink } from '../../techniques/inks.ts';
import { line } from './letters.ts';
import { type Card, extentOf, heroOf, placed, type Stand } from './placed.ts';

const paper = '#efe6d2';

/**
 * Draws on a page as a pencil does: what is there already stays to be seen. A sketch has no frame: where a photo cuts somebody
 * off, its strokes fade into the paper.
 */
function drawOn(page: Photo, drawing: Photo, { mask }: People, left: number, top: number): void {
  const white = [0, 1, 2].map((part) => levels(drawing, [0.6], part)[0] as number);
  const { width, height } = drawing;
  const cut = cutSides(mask, drawing);
  const far = Math.min(width, height) * 0.2;
  const fade = (isCut: boolean, away: number) => (isCut ? smooth(0.05, 1, away / far) : 1);
  for (let y = Math.max(0, -top); y < Math.min(height, page.height - top); y++)
    for (let x = Math.max(0, -left); x < Math.min(width, page.width - left); x++) {
      const [from, to] = [(y * width + x) * 3, ((y + top) * page.width + x + left) * 3];
      const shown = fade(cut.left, x) * fade(cut.right, width - 1 - x) * fade(cut.top, y);
      for (let part = 0; part < 3; part++) {
        const stroke = Math.min(1, (drawing.data[from + part] as number) / (white[part] as number));
        page.data[to + part] = (page.data[to + part] as number) * (1 - shown * (1 - stroke));
      }
    }
}

/** The colours that somebody wears, from dark to light. */
function coloursOf({ photo, mask }: People): string[] {
  const own: Seen[] = [];
  for (let at = 0; at < mask.length; at += 9) if ((mask[at] as number) > 0.9) own.push(seen(photo.data, at * 3));
  return typical(own, 6).map((colour) => `rgb(${shown(colour).map(Math.round).join()})`);
}

/** Where the largest head is. Of somebody without a face it is the uppermost part of the outline. */
function headOf({ mask, faces, photo: { width, height } }: People) {
  const [face] = faces.toSorted((a, b) => b.bottom - b.top - (a.bottom - a.top));
  if (face) return { x: (face.left + face.right) / 2, y: (face.top + face.bottom) / 2, tall: face.bottom - face.top };
  const rows = [mask.findIndex((cover) => cover > 0.5), mask.findLastIndex((cover) => cover > 0.5)];
  const [top, foot] = rows.map((at) => Math.floor(at / width)) as [number, number];
  const tall = (foot - top) / 8;
  let [sum, all] = [0, 1e-6];
  for (let at = top * width; at < Math.min(height, top + tall) * width; at++) {
    sum += (at % width) * (mask[at] as number);
    all += mask[at] as number;
  }
  return { x: sum / all, y: top + tall * 0.65, tall };
}

/** With fewer pixels a head would be a blur: shoulders and chest are drawn with it. */
const sharpHead = 110;

/** One head from close by, however far off. Of several, each would have a slice of a neighbour beside it: all are shown. */
async function closeUp(hero: People, size: Size, stand: Stand): Promise<People> {
  if (hero.faces.length > 1) return placed(hero, size, stand);
  if (hero.faces.length === 1) {
    const usual = await placed(hero, size, stand);
    if (extentOf(usual).tall > size.height * 0.42) return usual;
  }
  const { x, y, tall } = headOf(hero);
  const share = tall < sharpHead ? 0.34 : 0.56;
  const scale = (size.height * share) / tall;
  const middle = size.height * (share < 0.5 ? 0.32 : 0.46);
  const near = await laid(hero, size, { scale, x: size.width / 2 - x * scale, y: middle - y * scale });
  const across = tall * scale * (share < 0.5 ? 1.15 : 0.78);
  const down = size.height * 0.62;
  const mask = near.mask.map((cover, at) => {
    const [u, v] = [(at % size.width) - size.width / 2, Math.floor(at / size.width) - middle];
    return cover && cover * smooth(1.05, 0.72, Math.hypot(u / across, v / down));
  });
  return { ...near, mask };
}

/** A sheet of sketches: from the front, turned, and from close by, with the colours. */
export const characterSheet: Card = async ({ photo, size }) => {
  const hero = await heroOf(photo);
  const { width: w, height: h } = size;
  const page = flat(size, ink(paper));
  const views: [People, [left: number, top: number, width: number, height: number], Stand][] = [
    [hero, [0.03, 0.12, 0.56, 0.76], { tall: 0.3, x: 0.5, y: 0.36 }],
    [hero, [0.6, 0.1, 0.37, 0.36], { tall: 0.66, x: 0.5, y: 0.5 }],
    [mirrored(hero), [0.6, 0.5, 0.37, 0.36], { tall: 0.4, x: 0.5, y: 0.42 }],
  ];
  for (const [at, [people, [left, top, wide, high], stand]] of views.entries()) {
    const area = { width: Math.round(wide * w), height: Math.round(high * h) };
    const sitter = await (at === 1 ? closeUp : placed)(people, area, stand);
    const sketch = await charcoal(sitter, { paper, coal: '#3a302b' }, { isAlone: true });
    // Low groups come up to the middle of their place.
    const crown = Math.floor(sitter.mask.findIndex((cover) => cover > 0.5) / area.width);
    const above = 0.5 * Math.max(0, crown - 0.1 * area.height);
    drawOn(page, sketch, sitter, Math.round(left * w), Math.round(top * h - above));
  }
  const notes = await drawnOver(size, (sheet) => {
    const fill = '#5a4a40';
    const tall = Math.min(30, sheet.w * 0.034);
    const note = (text: string, x: number, y: number) =>
      line(text, x * sheet.w, y * sheet.h, tall, { fill, weight: 500 });
    const swatches = coloursOf(hero).map((colour, at) => {
      const x = sheet.w * (0.08 + at * 0.075);
      return `<circle cx="${x}" cy="${sheet.h * 0.945}" r="${Math.min(sheet.w, sheet.h) * 0.026}" fill="${colour}" stroke="${fill}" stroke-width="2"/>`;
    });
    return [
      line('CHARACTER STUDY', sheet.w * 0.5, sheet.h * 0.07, tall * 1.7, { fill, weight: 700 }),
      `<path d="M${sheet.w * 0.2} ${sheet.h * 0.088}H${sheet.w * 0.8}" stroke="${fill}" stroke-width="2.5"/>`,
      note('portrait', 0.31, 0.905),
      note('close-up', 0.785, 0.485),
      note('the other way round', 0.785, 0.885),
      note('colours', 0.62, 0.95),
      ...swatches,
    ].join('');
  });
  return layOver(page, notes.photo, notes.mask);
};
