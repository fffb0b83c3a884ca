import type { Size } from '../../../art/kit/picture.ts';
import { castOf } from '../../../clips/scene/casting.ts';
import { read } from '../../../words/read.ts';
import { layOver } from '../../base/people.ts';
import { type Area, type Photo, resize, toSharp } from '../../base/photo.ts';
import { grow } from '../../base/planes.ts';
import { type Seen, seen, shown, typical } from '../../base/seen.ts';
import { levels } from '../../base/tone.ts';
import type { People } from '../../places/frame.ts';
import { stand } from '../../places/standing.ts';
import { charcoal } from '../../techniques/charcoal.ts';
import { comic } from '../../techniques/comic.ts';
import { burst, dots, rays, rush } from '../../techniques/comic-grounds.ts';
import { drawnOver, ground, type Sheet } from '../../techniques/ground.ts';
import { flat, ink } from '../../techniques/inks.ts';
import { paste } from '../../techniques/panel.ts';
import { line } from './letters.ts';
import { type Card, freed, placed } from './placed.ts';

const black = '#160a26';

/** Words in a bubble, in shares of the panel; the tail points to who says them. */
function bubble({ w, h }: Sheet, words: string[], x: number, y: number, to: [number, number]): string {
  const tall = Math.min(58, h * 0.085, (w * 0.3) / (Math.max(...words.map((text) => text.length)) * 0.62));
  const [rx, ry] = [
    Math.max(...words.map((text) => text.length)) * tall * 0.42 + tall,
    tall * (0.62 * words.length + 0.7),
  ];
  const cx = Math.min(w - rx - 14, Math.max(rx + 14, x * w));
  const cy = Math.max(ry + 14, y * h);
  const [dx, dy] = [to[0] * w - cx, to[1] * h - cy];
  const aside = (tall * 0.55) / Math.hypot(dx, dy);
  const tail = `M${cx - dy * aside} ${cy + dx * aside}L${cx + dx * 0.84} ${cy + dy * 0.84}L${cx + dy * aside} ${cy - dx * aside}Z`;
  const text = words.map((one, at) =>
    line(one, cx, cy + tall * (0.36 + 1.1 * (at - (words.length - 1) / 2)), tall, { fill: black, weight: 700 }),
  );
  return `<path d="${tail}" fill="#fff" stroke="${black}" stroke-width="7" stroke-linejoin="round"/>
    <ellipse cx="${cx}" cy="${cy}" rx="${rx}" ry="${ry}" fill="#fff" stroke="${black}" stroke-width="7"/>
    <path d="${tail}" fill="#fff"/>${text.join('')}`;
}

interface Panel {
  /** In shares of the page. */
  area: [left: number, top: number, width: number, height: number];
  face: { tall: number; x: number; y: number };
  isTurned?: boolean;
  behind: (sheet: Sheet) => string;
  says: (sheet: Sheet) => string;
  /** Who else is there. */
  guest?: string;
}

const sun = ({ w, h }: Sheet, a: string, b: string) =>
  `<rect width="${w}" height="${h}" fill="${a}"/>${rays(w * 0.5, h * 0.55, 18, b)}${dots({ w, h }, 18, '#00000022', (_, v) => 0.5 * Math.max(0, v - 0.35))}`;

const panels: Panel[] = [
  {
    area: [0, 0, 1, 0.34],
    face: { tall: 0.44, x: 0.36, y: 0.48 },
    behind: (sheet) => sun(sheet, '#ffd95a', '#ffb52e'),
    says: (sheet) => bubble(sheet, ['WHAT A', 'QUIET DAY!'], 0.78, 0.26, [0.44, 0.5]),
  },
  {
    area: [0, 0.34, 0.5, 0.31],
    face: { tall: 0.72, x: 0.5, y: 0.56 },
    isTurned: true,
    behind: ({ w, h }) =>
      `<rect width="${w}" height="${h}" fill="#2bb5ff"/><path d="${rush(w / 2, h / 2, Math.min(w, h) * 0.42, 90, 5)}" fill="#fff"/>`,
    says: ({ w, h }) =>
      `<path d="${burst(w * 0.8, h * 0.2, h * 0.22, 11, 4)}" fill="#fff" stroke="${black}" stroke-width="7"/>${line('?!', w * 0.8, h * 0.27, h * 0.2, { fill: '#e8341f', weight: 900 })}`,
  },
  {
    area: [0.5, 0.34, 0.5, 0.31],
    face: { tall: 0.4, x: 0.34, y: 0.6 },
    behind: ({ w, h }) =>
      `<rect width="${w}" height="${h}" fill="#3a2bb8"/>${dots({ w, h }, 20, '#8a7af0', (u, v) => 0.6 * Math.hypot(u - 0.4, v - 0.5))}`,
    says: (sheet) => bubble(sheet, ['WHO IS', 'THERE?'], 0.72, 0.24, [0.42, 0.62]),
  },
  {
    area: [0, 0.65, 1, 0.35],
    face: { tall: 0.42, x: 0.3, y: 0.52 },
    behind: (sheet) => sun(sheet, '#ff8ab0', '#ff5a8a'),
    says: (sheet) =>
      bubble(sheet, ['OH, YOU!'], 0.54, 0.17, [0.38, 0.5]) + bubble(sheet, ['DINNER?'], 0.86, 0.2, [0.77, 0.6]),
    guest: 'a cat',
  },
];

async function mirrored({ photo, mask, faces }: People): Promise<People> {
  const { width } = photo;
  const data = new Uint8ClampedArray(await toSharp(photo).flop().raw().toBuffer());
  const turned = mask.map((_, at) => mask[at - (at % width) + width - 1 - (at % width)] as number);
  return {
    photo: { ...photo, data },
    mask: turned,
    faces: faces.map((face) => ({
      ...face,
      left: width - face.right,
      right: width - face.left,
      points: face.points.map(([x, y, z]) => [width - x, y, z]),
    })),
  };
}

/** The place of a panel in pixels, with white around it. */
function areaOf([left, top, width, height]: Panel['area'], size: Size): Area {
  const gap = Math.round(Math.max(size.width, size.height) * 0.012);
  const [x, y] = [Math.round(left * size.width), Math.round(top * size.height)];
  return {
    left: x + gap,
    top: y + gap,
    width: Math.round(width * size.width) - 2 * gap,
    height: Math.round(height * size.height) - 2 * gap,
  };
}

async function drawPanel(hero: People, panel: Panel, size: Size): Promise<Photo> {
  const people = await placed(panel.isTurned ? await mirrored(hero) : hero, size, panel.face);
  const drawn = await comic(people);
  let page = await ground(size, panel.behind);
  page = await resize(page, size.width, size.height);
  const edge = grow(people.mask, size.width, size.height, Math.max(size.width, size.height) / 260);
  page = layOver(layOver(page, flat(size, ink(black)), edge), drawn, people.mask);
  const [guest] = panel.guest ? castOf(read(panel.guest)) : [];
  if (guest) {
    const spot = { x: size.width * 0.77, foot: size.height * 0.98, tall: size.height * 0.52, isTurned: true };
    page = await stand(page, guest, spot);
  }
  const over = await drawnOver(size, (sheet) => {
    const frame = `<rect x="4" y="4" width="${sheet.w - 8}" height="${sheet.h - 8}" fill="none" stroke="${black}" stroke-width="9"/>`;
    return panel.says(sheet) + frame;
  });
  return layOver(page, over.photo, over.mask);
}

/** A page of a comic: a short story in four panels. */
export const comicPage: Card = async ({ photo, size }) => {
  const hero = await freed(photo);
  const page = flat(size, [252, 250, 244]);
  for (const panel of panels) {
    const { left, top, width, height } = areaOf(panel.area, size);
    paste(page, await drawPanel(hero, panel, { width, height }), left, top);
  }
  return page;
};

const paper = '#efe6d2';

/** Draws on a page as a pencil does: what is there already stays to be seen. */
function drawOn(page: Photo, drawing: Photo, left: number, top: number): void {
  const white = [0, 1, 2].map((part) => levels(drawing, [0.6], part)[0] as number);
  for (let y = Math.max(0, -top); y < Math.min(drawing.height, page.height - top); y++)
    for (let x = Math.max(0, -left); x < Math.min(drawing.width, page.width - left); x++) {
      const [from, to] = [(y * drawing.width + x) * 3, ((y + top) * page.width + x + left) * 3];
      for (let part = 0; part < 3; part++)
        page.data[to + part] =
          (page.data[to + part] as number) *
          Math.min(1, (drawing.data[from + part] as number) / (white[part] as number));
    }
}

/** The colours that somebody wears, from dark to light. */
function coloursOf({ photo, mask }: People): string[] {
  const own: Seen[] = [];
  for (let at = 0; at < mask.length; at += 9) if ((mask[at] as number) > 0.9) own.push(seen(photo.data, at * 3));
  return typical(own, 6).map((colour) => `rgb(${shown(colour).map(Math.round).join()})`);
}

/** A sheet of sketches: from the front, turned, and from close by, with the colours. */
export const characterSheet: Card = async ({ photo, size }) => {
  const hero = await freed(photo);
  const { width: w, height: h } = size;
  const page = flat(size, ink(paper));
  const views: [People, Panel['area'], Panel['face']][] = [
    [hero, [0.03, 0.12, 0.56, 0.76], { tall: 0.3, x: 0.5, y: 0.36 }],
    [hero, [0.6, 0.1, 0.37, 0.36], { tall: 0.66, x: 0.5, y: 0.5 }],
    [await mirrored(hero), [0.6, 0.5, 0.37, 0.36], { tall: 0.4, x: 0.5, y: 0.42 }],
  ];
  for (const [people, [left, top, wide, high], stand] of views) {
    const area = { width: Math.round(wide * w), height: Math.round(high * h) };
    const sketch = await charcoal(await placed(people, area, stand), { paper, coal: '#3a302b' }, { isVignette: true });
    drawOn(page, sketch, Math.round(left * w), Math.round(top * h));
  }
  const notes = await drawnOver(size, (sheet) => {
    const fill = '#5a4a40';
    const tall = Math.min(30, sheet.w * 0.034);
    const note = (text: string, x: number, y: number) =>
      line(text, x * sheet.w, y * sheet.h, tall, { fill, weight: 500 });
    const swatches = coloursOf(hero).map((colour, at) => {
      const x = sheet.w * (0.08 + at * 0.075);
      return `<circle cx="${x}" cy="${sheet.h * 0.945}" r="${sheet.w * 0.028}" fill="${colour}" stroke="${fill}" stroke-width="2"/>`;
    });
    return [
      line('CHARACTER STUDY', sheet.w * 0.5, sheet.h * 0.07, tall * 1.7, { fill, weight: 700 }),
      `<path d="M${sheet.w * 0.2} ${sheet.h * 0.088}H${sheet.w * 0.8}" stroke="${fill}" stroke-width="2.5"/>`,
      note('front', 0.31, 0.905),
      note('close-up', 0.785, 0.485),
      note('the other way round', 0.785, 0.885),
      note('colours', 0.62, 0.95),
      ...swatches,
    ].join('');
  });
  return layOver(page, notes.photo, notes.mask);
};
