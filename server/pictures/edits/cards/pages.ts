import { smooth } from '../../../art/kit/color.ts';
import type { Size } from '../../../art/kit/picture.ts';
import { castOf } from '../../../clips/scene/casting.ts';
import { read } from '../../../words/read.ts';
import type { Face } from '../../base/faces.ts';
import { layOver } from '../../base/people.ts';
import { type Area, type Photo, resize, toSharp } from '../../base/photo.ts';
import { grow } from '../../base/planes.ts';
import { type Seen, seen, shown, typical } from '../../base/seen.ts';
import { levels } from '../../base/tone.ts';
import type { People } from '../../places/frame.ts';
import { stand } from '../../places/standing.ts';
import { Refusal } from '../../refusal.ts';
import { charcoal } from '../../techniques/charcoal.ts';
import { comic } from '../../techniques/comic.ts';
import { dots, rays, rush } from '../../techniques/comic-grounds.ts';
import { drawnOver, ground, type Sheet } from '../../techniques/ground.ts';
import { flat, ink } from '../../techniques/inks.ts';
import { paste } from '../../techniques/panel.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { line } from './letters.ts';
import { type Card, isAtHome, outlined, placed } from './placed.ts';

const black = '#160a26';

/** How much of an area of a panel people fill, and much more where their faces are. */
function costOf({ mask, faces, photo: { width, height } }: People, area: Area): number {
  const near = faces.some(
    ({ left, right, top, bottom }) =>
      area.left < right && area.left + area.width > left && area.top < bottom && area.top + area.height > top,
  );
  let [sum, all] = [0, 1];
  for (let y = Math.max(0, Math.ceil(area.top)); y < Math.min(height, area.top + area.height); y += 3)
    for (let x = Math.max(0, Math.ceil(area.left)); x < Math.min(width, area.left + area.width); x += 3) {
      sum += mask[y * width + x] as number;
      all++;
    }
  return sum / all + Number(near) * 9;
}

/** Words in a bubble where they hide least; the tail points to the next face. */
function bubble({ w, h }: Sheet, people: People, { says: words, hasGuest }: Panel): string {
  const longest = Math.max(...words.map((text) => text.length));
  const tall = Math.min(70, h * 0.08, (w * 0.5) / (longest * 0.84 + 2));
  const [rx, ry] = [longest * tall * 0.42 + tall, tall * (0.62 * words.length + 0.7)];
  const unit = people.photo.width / w;
  const spots = [0, 0.5, 1].flatMap((u) =>
    (hasGuest && u ? [0] : [0, 1]).map((v) => ({
      cx: 16 + rx + u * (w - 2 * rx - 32),
      cy: 16 + ry + v * (h - 2 * ry - 32),
    })),
  );
  const costs = spots.map(({ cx, cy }) =>
    costOf(people, { left: (cx - rx) * unit, top: (cy - ry) * unit, width: 2 * rx * unit, height: 2 * ry * unit }),
  );
  const { cx, cy } = spots[costs.indexOf(Math.min(...costs))] as (typeof spots)[0];
  const farFrom = ({ left, right, top, bottom }: Face) =>
    Math.hypot((left + right) / 2 / unit - cx, (top + bottom) / 2 / unit - cy);
  const [face] = people.faces.toSorted((a, b) => farFrom(a) - farFrom(b));
  let tail = '';
  if (face) {
    const [dx, dy] = [(face.left + face.right) / 2 / unit - cx, (face.top * 0.3 + face.bottom * 0.7) / unit - cy];
    // It ends before the face.
    const half = [(face.right - face.left) / 2 / unit, ((face.bottom - face.top) * 0.7) / unit] as const;
    const long = 1 - Math.min(half[0] / Math.abs(dx), half[1] / Math.abs(dy), 0.7) - 0.04;
    const aside = (tall * 0.55) / Math.hypot(dx, dy);
    tail = `M${cx - dy * aside} ${cy + dx * aside}L${cx + dx * long} ${cy + dy * long}L${cx + dy * aside} ${cy - dx * aside}Z`;
  }
  const text = words.map((one, at) =>
    line(one, cx, cy + tall * (0.36 + 1.1 * (at - (words.length - 1) / 2)), tall, { fill: black, weight: 700 }),
  );
  return `<path d="${tail}" fill="#fff" stroke="${black}" stroke-width="7" stroke-linejoin="round"/>
    <ellipse cx="${cx}" cy="${cy}" rx="${rx}" ry="${ry}" fill="#fff" stroke="${black}" stroke-width="7"/>
    <path d="${tail}" fill="#fff"/>${text.join('')}`;
}

interface Panel {
  face: { tall: number; x: number; y: number };
  isTurned?: boolean;
  behind: (sheet: Sheet) => string;
  says: readonly string[];
  /** Whether somebody else fills the lower right corner. */
  hasGuest?: boolean;
}

const sun = ({ w, h }: Sheet, a: string, b: string) =>
  `<rect width="${w}" height="${h}" fill="${a}"/>${rays(w * 0.5, h * 0.55, 18, b)}${dots({ w, h }, 18, '#00000022', (_, v) => 0.5 * Math.max(0, v - 0.35))}`;

/** Two rows of two, all in the photo's own form: so whoever it cuts off ends at a panel's frame. */
const panels: Panel[] = [
  {
    face: { tall: 0.3, x: 0.4, y: 0.55 },
    behind: (sheet) => sun(sheet, '#ffd95a', '#ffb52e'),
    says: ['WHAT A', 'QUIET DAY!'],
  },
  {
    face: { tall: 0.52, x: 0.5, y: 0.5 },
    isTurned: true,
    behind: ({ w, h }) =>
      `<rect width="${w}" height="${h}" fill="#2bb5ff"/><path d="${rush(w / 2, h / 2, Math.min(w, h) * 0.42, 90, 5)}" fill="#fff"/>`,
    says: ['WAIT…'],
  },
  {
    face: { tall: 0.34, x: 0.6, y: 0.55 },
    isTurned: true,
    behind: ({ w, h }) =>
      `<rect width="${w}" height="${h}" fill="#3a2bb8"/>${dots({ w, h }, 20, '#8a7af0', (u, v) => 0.6 * Math.hypot(u - 0.4, v - 0.5))}`,
    says: ['WHO IS', 'THERE?'],
  },
  {
    face: { tall: 0.3, x: 0.4, y: 0.5 },
    behind: (sheet) => sun(sheet, '#ff8ab0', '#ff5a8a'),
    says: ['OH, YOU!'],
    hasGuest: true,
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

const framedIn = ({ w, h }: Sheet) =>
  `<rect x="4" y="4" width="${w - 8}" height="${h - 8}" fill="none" stroke="${black}" stroke-width="9"/>`;

/** How wide the picture of the guest is, as a share of a panel's shorter side. */
const guestSide = 0.36;

/** Whether the guest would hide somebody's face. */
const isBelowGuest = ({ faces, photo: { width, height } }: People) => {
  const side = Math.min(width, height) * guestSide;
  return faces.some(({ right, bottom }) => right > width - side && bottom > height - side);
};

async function drawPanel(hero: People, panel: Panel, size: Size): Promise<Photo> {
  const facing = async (isTurned = false) => placed(isTurned ? await mirrored(hero) : hero, size, panel.face);
  const usual = await facing(panel.isTurned);
  const people = panel.hasGuest && isBelowGuest(usual) ? await facing(!panel.isTurned) : usual;
  const drawn = await comic(people);
  const page = await resize(await ground(size, panel.behind), size.width, size.height);
  const edge = grow(people.mask, size.width, size.height, Math.max(size.width, size.height) / 260);
  const shown = layOver(layOver(page, flat(size, ink(black)), edge), drawn, people.mask);
  const over = await drawnOver(size, (sheet) => bubble(sheet, people, panel) + framedIn(sheet));
  return layOver(shown, over.photo, over.mask);
}

/** Who was there: a small picture of its own, over a corner of the last panel. */
async function drawGuest(size: Size): Promise<Photo> {
  const page = await resize(await ground(size, (sheet) => sun(sheet, '#a8f0d0', '#5ad8b0')), size.width, size.height);
  const [guest] = castOf(read('a cat'));
  const spot = { x: size.width * 0.5, foot: size.height * 0.95, tall: size.height * 0.6, isTurned: true };
  const shown = guest ? await stand(page, guest, spot) : page;
  const over = await drawnOver(size, (sheet) => {
    const tall = sheet.w * 0.13;
    return `${line('DINNER?', sheet.w / 2, sheet.h * 0.08 + tall, tall, { fill: black, weight: 900 })}${framedIn(sheet)}`;
  });
  return layOver(shown, over.photo, over.mask);
}

/** A page of a comic: a short story in four panels. */
export const comicPage: Card = async ({ photo, size }) => {
  const hero = await heroOf(photo);
  const page = flat(size, [252, 250, 244]);
  const gap = Math.round(Math.max(size.width, size.height) * 0.014);
  const panel = { width: Math.floor((size.width - 3 * gap) / 2), height: Math.floor((size.height - 3 * gap) / 2) };
  for (const [at, one] of panels.entries())
    paste(
      page,
      await drawPanel(hero, one, panel),
      gap + (at % 2) * (panel.width + gap),
      gap + Math.floor(at / 2) * (panel.height + gap),
    );
  const side = Math.round(Math.min(panel.width, panel.height) * guestSide);
  paste(page, await drawGuest({ width: side, height: side }), size.width - side - gap, size.height - side - gap);
  return page;
};

/** Whoever is drawn several times has to be cut out: a whole room four times over tells no story. */
async function heroOf(user: UserPhoto): Promise<People> {
  const hero = await outlined(user);
  if (isAtHome(hero)) throw new Refusal('Choose a close photo that shows the face from the front.');
  return hero;
}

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

/** A sketch has no frame: what a photo cuts off fades into the paper. */
function faded(people: People): People {
  const { width, height } = people.photo;
  const far = Math.min(width, height) * 0.16;
  const mask = people.mask.map((cover, at) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    return cover * smooth(0, far, x) * smooth(0, far, width - 1 - x) * smooth(0, far, y);
  });
  return { ...people, mask };
}

/** The colours that somebody wears, from dark to light. */
function coloursOf({ photo, mask }: People): string[] {
  const own: Seen[] = [];
  for (let at = 0; at < mask.length; at += 9) if ((mask[at] as number) > 0.9) own.push(seen(photo.data, at * 3));
  return typical(own, 6).map((colour) => `rgb(${shown(colour).map(Math.round).join()})`);
}

/** A sheet of sketches: from the front, turned, and from close by, with the colours. */
export const characterSheet: Card = async ({ photo, size }) => {
  const hero = await heroOf(photo);
  const { width: w, height: h } = size;
  const page = flat(size, ink(paper));
  const views: [People, [left: number, top: number, width: number, height: number], Panel['face']][] = [
    [hero, [0.03, 0.12, 0.56, 0.76], { tall: 0.3, x: 0.5, y: 0.36 }],
    [hero, [0.6, 0.1, 0.37, 0.36], { tall: 0.66, x: 0.5, y: 0.5 }],
    [await mirrored(hero), [0.6, 0.5, 0.37, 0.36], { tall: 0.4, x: 0.5, y: 0.42 }],
  ];
  for (const [people, [left, top, wide, high], stand] of views) {
    const area = { width: Math.round(wide * w), height: Math.round(high * h) };
    const sketch = await charcoal(faded(await placed(people, area, stand)), { paper, coal: '#3a302b' }, { around: 0 });
    drawOn(page, sketch, Math.round(left * w), Math.round(top * h));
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
