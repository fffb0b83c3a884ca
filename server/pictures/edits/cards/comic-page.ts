import type { Size } from '../../../art/kit/picture.ts';
import { castOf } from '../../../clips/scene/casting.ts';
import { read } from '../../../words/read.ts';
import { layOver } from '../../base/people.ts';
import { type Area, type Photo, resize } from '../../base/photo.ts';
import { grow } from '../../base/planes.ts';
import type { Box } from '../../base/things.ts';
import type { People } from '../../places/frame.ts';
import { mirrored } from '../../places/mirrored.ts';
import { stand } from '../../places/standing.ts';
import { comic } from '../../techniques/comic.ts';
import { dots, rays, rush } from '../../techniques/comic-grounds.ts';
import { drawnOver, ground, type Sheet } from '../../techniques/ground.ts';
import { flat, ink } from '../../techniques/inks.ts';
import { paste } from '../../techniques/panel.ts';
import { line } from './letters.ts';
import { type Card, headsOf, heroOf, placed } from './placed.ts';

const black = '#160a26';

/** How much of an area of a panel people fill, and far more where it lies on a head. */
function costOf(people: People, area: Area): number {
  const { mask, photo } = people;
  const { width, height } = photo;
  let [sum, all] = [0, 1];
  for (let y = Math.max(0, Math.ceil(area.top)); y < Math.min(height, area.top + area.height); y += 3)
    for (let x = Math.max(0, Math.ceil(area.left)); x < Math.min(width, area.left + area.width); x += 3) {
      sum += mask[y * width + x] as number;
      all++;
    }
  const onHeads = headsOf(people).map(({ left, right, top, bottom }) => {
    const across = Math.min(right, area.left + area.width) - Math.max(left, area.left);
    const down = Math.min(bottom, area.top + area.height) - Math.max(top, area.top);
    return (Math.max(0, across) * Math.max(0, down)) / (area.width * area.height);
  });
  return sum / all + 9 * Math.max(0, ...onHeads);
}

/** Where a line from a bubble to somebody's mouth reaches the head, as a share of its length. */
function reach(head: Box, [x, y]: [number, number], [dx, dy]: [number, number]): number {
  const [cx, cy] = [(head.left + head.right) / 2, (head.top + head.bottom) / 2];
  const [rx, ry] = [(head.right - head.left) * 0.56, (head.bottom - head.top) * 0.56];
  let share = 0;
  while (share < 1 && Math.hypot((x + dx * share - cx) / rx, (y + dy * share - cy) / ry) > 1) share += 0.02;
  return share;
}

/** How large the letters of a bubble are: as large as usual, or smaller where there is little room beside heads. */
const smaller = [1, 0.8, 0.64];
/** From here on a bubble hides somebody. */
const mostHidden = 0.5;

/** Words in a bubble where they hide least; the tail points to the next mouth, and ends before the head. */
function bubble({ w, h }: Sheet, people: People, { says: words, hasGuest }: Panel): string {
  const longest = Math.max(...words.map((text) => text.length));
  const unit = people.photo.width / w;
  const usual = Math.min(70, h * 0.08, (w * 0.5) / (longest * 0.84 + 2));
  const found = smaller.flatMap((share) => {
    const tall = usual * share;
    const [rx, ry] = [longest * tall * 0.42 + tall, tall * (0.62 * words.length + 0.7)];
    return [0, 0.5, 1].flatMap((u) =>
      (hasGuest && u ? [0] : [0, 1]).map((v) => {
        const [cx, cy] = [16 + rx + u * (w - 2 * rx - 32), 16 + ry + v * (h - 2 * ry - 32)];
        const area = { left: (cx - rx) * unit, top: (cy - ry) * unit, width: 2 * rx * unit, height: 2 * ry * unit };
        return { tall, rx, ry, cx, cy, cost: costOf(people, area) + (1 - share) };
      }),
    );
  });
  const best = found.reduce((a, b) => (b.cost < a.cost ? b : a));
  if (best.cost > 1 + mostHidden) return '';
  const { tall, rx, ry, cx, cy } = best;
  const heads = headsOf(people).map(({ left, right, top, bottom }) => ({
    ...{ left: left / unit, right: right / unit, top: top / unit, bottom: bottom / unit },
  }));
  const farFrom = ({ left, right, top, bottom }: Box) => Math.hypot((left + right) / 2 - cx, (top + bottom) / 2 - cy);
  const [head] = heads.toSorted((a, b) => farFrom(a) - farFrom(b));
  let tail = '';
  if (head) {
    const [dx, dy] = [(head.left + head.right) / 2 - cx, head.top * 0.2 + head.bottom * 0.8 - cy];
    const edge = 1 / Math.hypot(dx / rx, dy / ry);
    // It only shows who speaks: a long one would stab a forehead.
    const long = Math.min(reach(head, [cx, cy], [dx, dy]) - 0.04, edge + (1.3 * tall) / Math.hypot(dx, dy));
    // One that hardly leaves the bubble is a thorn.
    if (long > 1.12 * edge) {
      const aside = (tall * 0.55) / Math.hypot(dx, dy);
      tail = `M${cx - dy * aside} ${cy + dx * aside}L${cx + dx * long} ${cy + dy * long}L${cx + dy * aside} ${cy - dx * aside}Z`;
    }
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
  const facing = async (isTurned = false) => placed(isTurned ? mirrored(hero) : hero, size, panel.face);
  const usual = await facing(panel.isTurned);
  const people = panel.hasGuest && isBelowGuest(usual) ? await facing(!panel.isTurned) : usual;
  const drawn = await comic(people);
  const page = await resize(await ground(size, panel.behind), size.width, size.height);
  const edge = grow(people.mask, size.width, size.height, Math.max(size.width, size.height) / 260);
  const shown = layOver(layOver(page, flat(size, ink(black)), edge), drawn, people.mask);
  const over = await drawnOver(size, (sheet) => bubble(sheet, people, panel) + framedIn(sheet));
  return layOver(shown, over.photo, over.mask);
}

/** Who was there: a small picture of its own, over a corner of the last panel, or beside a group. */
async function drawGuest(size: Size): Promise<Photo> {
  const page = await resize(await ground(size, (sheet) => sun(sheet, '#a8f0d0', '#5ad8b0')), size.width, size.height);
  const [guest] = castOf(read('a cat'));
  const tall = Math.min(size.height * 0.6, size.width * 0.75);
  // In a high panel it sits in the middle, below its words.
  const foot = Math.min(size.height * 0.95, (size.height + size.width) * 0.5);
  const spot = { x: size.width * 0.5, foot, tall, isTurned: true };
  const shown = guest ? await stand(page, guest, spot) : page;
  const over = await drawnOver(size, (sheet) => {
    const letters = sheet.w * 0.13;
    const above = Math.max(sheet.h * 0.08 + letters, ((foot - tall * 1.15) * sheet.h) / size.height);
    return `${line('DINNER?', sheet.w / 2, above, letters, { fill: black, weight: 900 })}${framedIn(sheet)}`;
  });
  return layOver(shown, over.photo, over.mask);
}

/** A page of a comic: a short story in four panels. */
export const comicPage: Card = async ({ photo, size }) => {
  const hero = await heroOf(photo);
  const page = flat(size, [252, 250, 244]);
  const gap = Math.round(Math.max(size.width, size.height) * 0.014);
  const panel = { width: Math.floor((size.width - 3 * gap) / 2), height: Math.floor((size.height - 3 * gap) / 2) };
  const isGroup = hero.faces.length > 1;
  const side = Math.round(isGroup ? panel.width * 0.27 : Math.min(panel.width, panel.height) * guestSide);
  for (const [at, one] of panels.entries()) {
    // A group fills its panel: the guest stands beside it, not before somebody.
    const isBeside = isGroup && one.hasGuest === true;
    const room = isBeside ? { ...panel, width: panel.width - side - gap } : panel;
    paste(
      page,
      await drawPanel(hero, { ...one, hasGuest: one.hasGuest === true && !isBeside }, room),
      gap + (at % 2) * (panel.width + gap),
      gap + Math.floor(at / 2) * (panel.height + gap),
    );
  }
  const guest = { width: side, height: isGroup ? panel.height : side };
  const [right, foot] = [2 * (panel.width + gap), 2 * (panel.height + gap)];
  paste(page, await drawGuest(guest), right - guest.width, foot - guest.height);
  return page;
};
