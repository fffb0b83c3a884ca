import { seeded } from '../../art/kit/random.ts';
import { layOver } from '../base/people.ts';
import { type Photo, resizeMask } from '../base/photo.ts';
import { grow } from '../base/planes.ts';
import type { Box } from '../base/things.ts';
import { comic } from '../techniques/comic.ts';
import { burst, dots, rays, rush, word } from '../techniques/comic-grounds.ts';
import { drawnOver, ground, type Sheet } from '../techniques/ground.ts';
import { flat, type Ink } from '../techniques/inks.ts';
import { inPanel } from '../techniques/panel.ts';
import { headsOf, unitOf } from '../techniques/study.ts';
import { byHand, type Work } from './by-hand.ts';

const ink = '#160a26';

interface Middle {
  x: number;
  y: number;
  /** How tall the largest face is. */
  tall: number;
}

const bang = ({ w, h }: Sheet, { x, y }: Middle, round: number) => {
  const [inner, outer, far] = (
    [
      ['#ffe14a', '#ffb020', '#e8341f'],
      ['#9ff0ff', '#35b6f0', '#3a2bb8'],
      ['#d8ff5a', '#5fd62f', '#0f7a5f'],
    ] as const
  )[round % 3] as readonly [string, string, string];
  return `<rect width="${w}" height="${h}" fill="${far}"/>${rays(x, y, 22, '#000000" fill-opacity=".16')}
    ${dots({ w, h }, 22, '#000000" fill-opacity=".22', (u, v) => 0.46 * Math.max(0, Math.hypot(u - 0.5, v - 0.45) - 0.25))}
    <path d="${burst(x, y, 0.62 * Math.max(w, h * 0.8), 15, 3 + round)}" fill="${inner}" stroke="${ink}" stroke-width="11" stroke-linejoin="round"/>
    ${dots({ w, h }, 15, outer, (u, v) => 0.62 * Math.max(0, 0.62 - Math.hypot(u - x / w, (v - y / h) * 1.2) * 1.2))}`;
};

const skyline = ({ w, h }: Sheet, { x }: Middle, round: number) => {
  const random = seeded(11 + round);
  const row = (fill: string, base: number, tall: number, lit: string) => {
    let [left, out] = [-20, ''];
    while (left < w) {
      const [wide, high] = [50 + 70 * random(), tall * (0.5 + 0.5 * random())];
      out += `<path d="M${left} ${h}V${base - high}H${left + wide}V${h}Z" fill="${fill}" stroke="${ink}" stroke-width="5"/>`;
      for (let v = base - high + 18; v < h * 0.96; v += 26)
        for (let u = left + 12; u < left + wide - 14; u += 20)
          if (random() < 0.3) out += `<rect x="${u}" y="${v}" width="10" height="14" fill="${lit}"/>`;
      left += wide;
    }
    return out;
  };
  const moon = x > w / 2 ? w * 0.24 : w * 0.76;
  return `<defs><linearGradient id="a" x2="0" y2="1"><stop stop-color="#1a1470"/><stop offset=".55" stop-color="#6b35c9"/><stop offset="1" stop-color="#ff5a8a"/></linearGradient></defs>
    <rect width="${w}" height="${h}" fill="url(#a)"/>${dots({ w, h }, 17, '#ff7ab8" fill-opacity=".5', (_, v) => 0.5 * Math.max(0, v - 0.3))}
    <circle cx="${moon}" cy="${h * 0.2}" r="125" fill="#fff3a8" stroke="${ink}" stroke-width="7"/>
    <g fill="#f2d35c"><circle cx="${moon - 40}" cy="${h * 0.18}" r="22"/><circle cx="${moon + 42}" cy="${h * 0.235}" r="15"/><circle cx="${moon + 14}" cy="${h * 0.14}" r="11"/></g>
    ${row('#3a2a9a', h * 0.72, 400, '#ffd84a')}${row('#1c1452', h * 0.9, 330, '#6ff0ff')}`;
};

const dash = ({ w, h }: Sheet, { x, y }: Middle, round: number) => {
  const [near, far] = (
    [
      ['#ffffff', '#2bb5ff'],
      ['#fff6c9', '#ff7a2b'],
      ['#ffffff', '#ff4a8d'],
    ] as const
  )[round % 3] as readonly [string, string];
  return `<defs><radialGradient id="a" gradientUnits="userSpaceOnUse" cx="${x}" cy="${y}" r="${h * 0.75}"><stop offset=".15" stop-color="${near}"/><stop offset="1" stop-color="${far}"/></radialGradient></defs>
    <rect width="${w}" height="${h}" fill="url(#a)"/><path d="${rush(x, y, 330, 130, 5 + round)}" fill="${ink}"/>
`;
};

const stripes = ({ w, h }: Sheet, { x, y }: Middle, round: number) => {
  const [a, b] = (
    [
      ['#f02a3c', '#ffcf2b'],
      ['#1f4fd0', '#ff4a3d'],
      ['#12a08a', '#ffe05a'],
    ] as const
  )[round % 3] as readonly [string, string];
  return `<rect width="${w}" height="${h}" fill="${b}"/>${rays(x, y + 60, 16, a, 0.1)}
    <circle cx="${x}" cy="${y + 60}" r="300" fill="#fff" stroke="${ink}" stroke-width="10"/><circle cx="${x}" cy="${y + 60}" r="268" fill="${b}"/>
    ${dots({ w, h }, 15, a, (u, v) => 0.34 * Math.max(0, 1 - Math.hypot((u * w - x) / 268, (v * h - y - 60) / 268) ** 2 * 0.98))}`;
};

type Sides = [left: number, top: number, right: number, bottom: number];
type IsFree = (...sides: Sides) => boolean;

/** The largest word that covers nobody, in one of the corners. */
export function freeSpot({ w, h }: Sheet, faces: readonly Middle[], isFree: IsFree = () => true) {
  const spots = [0.15, 0.12, 0.095].flatMap((share) => {
    const size = w * share;
    const [near, far] = [w * 0.07, w * 0.93 - size * 3.5];
    const [low, high] = [h - size * 1.4, size * 0.9];
    const corners = [
      [near, low],
      [far, low],
      [near, high],
      [far, high],
    ] as const;
    const free = corners.filter(([left, top]) =>
      isFree(left - size * 0.5, top - size, left + size * 4, top + size * 1.5),
    );
    return free.map(([left, top]) => {
      const [cx, cy] = [left + size * 1.75, top + size * 0.23];
      const rooms = faces.map(({ x, y, tall }) =>
        Math.max(Math.abs(cx - x) - tall * 0.4 - size * 2, Math.abs(cy - y + tall * 0.13) - tall * 0.66 - size),
      );
      return { size, left, top, room: Math.min(...rooms) };
    });
  });
  return spots.find(({ room }) => room > 0) ?? spots.sort((a, b) => b.room - a.room)[0];
}

/** The word stands beside people, or is left out. */
const shout = (sheet: Sheet, faces: readonly Middle[], round: number, isFree: IsFree) => {
  const [text, fill] = [
    ['WOW!', '#ffdf2b'],
    ['BAM!', '#7af0ff'],
    ['ZAP!', '#ffe84a'],
  ][round % 3] as [string, string];
  const spot = freeSpot(sheet, faces, isFree);
  if (!spot) return '';
  const { size, left, top } = spot;
  return `<path d="${burst(left + size * 1.75, top + size * 0.23, size * 2.3, 13, 8)}" transform="translate(0 ${(top + size * 0.23) * 0.42}) scale(1 .58)" fill="#fff" stroke="${ink}" stroke-width="9"/>${word(text, left, top, size, fill, ink)}`;
};

/** The part of a page's width that a panel takes. */
const inner = 0.8;
/** A panel's edge, the white around it, and its outer line. */
const borders: [Ink, number][] = [
  [[18, 10, 34], 9],
  [[255, 255, 255], 20],
  [[18, 10, 34], 6],
];

interface Cover {
  place: (sheet: Sheet, middle: Middle, round: number) => string;
  front?: typeof shout;
}
const covers: Cover[] = [{ place: bang }, { place: skyline }, { place: dash, front: shout }, { place: stripes }];

async function made({ people, isAway, finer, coarse, turn, round }: Work): Promise<Photo> {
  const { place, front } = covers[turn] as Cover;
  const drawn = await comic(
    people,
    isAway ? { finer, pen: coarse } : { finer, pen: 1.3 * coarse, rich: 1.8, isBold: true },
  );
  const { width: w, height: h } = drawn;
  const unit = unitOf(people.photo);
  const middleOf = ({ left, right, top, bottom }: Box): Middle => ({
    ...{ x: (left + right) / 2 / unit, y: (top + bottom) / 2 / unit, tall: (bottom - top) / unit },
  });
  const heads = headsOf(people);
  const [first] = heads;
  const fills = !isAway || !first;
  // Around one head of a group, a ray would end on the next one, like a hat.
  const all = [Math.min(...heads.map(({ left }) => left)), Math.max(...heads.map(({ right }) => right))] as const;
  const middle = fills
    ? { x: w / 2 / unit / finer, y: h / 2 / unit / finer, tall: 200 }
    : { ...middleOf(first), x: (all[0] + all[1]) / 2 / unit };
  const behind = await ground(drawn, (sheet) => place(sheet, middle, round));
  let page: Photo;
  if (fills) {
    page = await inPanel(behind, drawn, inner, borders);
  } else {
    const mask = finer === 1 ? people.mask : await resizeMask(people.mask, people.photo, w, h);
    const edge = grow(mask, w, h, 4.5 * unit * finer);
    page = layOver(layOver(behind, flat(drawn, [18, 10, 34]), edge), drawn, mask);
  }
  // In a panel, a word would cover a corner of it.
  if (!front || (fills && people.mask.some((value) => value > 0.5))) return page;
  const { width } = people.photo;
  const isFree: IsFree = (...sides) => {
    const [left, top, right, bottom] = sides.map((side) => Math.max(0, Math.round(side * unit))) as Sides;
    for (let y = top; y < Math.min(people.photo.height, bottom); y += 4)
      for (let x = left; x < Math.min(width, right); x += 4)
        if ((people.mask[y * width + x] as number) > 0.5) return false;
    return true;
  };
  const letters = await drawnOver(drawn, (sheet) => {
    return front(sheet, people.faces.map(middleOf), round, isFree);
  });
  return layOver(page, letters.photo, letters.mask);
}

export const comicHero = byHand(({ people, finer, coarse }) => comic(people, { finer, pen: coarse }), made);
