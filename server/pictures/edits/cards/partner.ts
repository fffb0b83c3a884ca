import { blur } from '../../../art/kit/blur.ts';
import { Picture, type Size } from '../../../art/kit/picture.ts';
import { seeded } from '../../../art/kit/random.ts';
import { isColourless } from '../../base/colourless.ts';
import { layOver } from '../../base/people.ts';
import { fromArt, type Photo, resize, toArt } from '../../base/photo.ts';
import { grow, soften } from '../../base/planes.ts';
import { looksFemale } from '../../base/sex.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { blurredAround } from '../background.ts';
import { grey, toned } from '../tones.ts';
import { type Card, extentOf, freed, placed } from './placed.ts';

/** Somebody who is only seen from behind: three shades of hair, and what is worn. */
interface Partner {
  hair: readonly [plain: string, light: string, deep: string];
  cloth: string;
  skin: string;
}
const partners: Partner[] = [
  { hair: ['#3a261c', '#7a5238', '#1c110c'], cloth: '#8c9aa6', skin: '#c8957a' },
  { hair: ['#1d1715', '#4a3a34', '#0c0908'], cloth: '#a8796a', skin: '#a8775a' },
  { hair: ['#8a6238', '#d0a468', '#553818'], cloth: '#4d5f73', skin: '#d8a88c' },
  { hair: ['#5a3220', '#a0603a', '#2c150c'], cloth: '#c9bfae', skin: '#d0a088' },
];

/** Each view from behind is drawn around the middle of a head that is 110 high. */
const outlines = {
  long: {
    hair: 'M2-56C-34-58-47-30-44 2C-43 28-53 50-60 80C-66 108-58 126-42 132C-30 128-22 138-6 134C10 140 26 130 42 134C62 126 66 100 58 74C50 50 46 28 46 2C46-30 34-56 2-56Z',
    body: 'M-40 62C-70 76-106 84-120 124L-136 290H160V116C112 82 70 74 40 62Z',
  },
  short: {
    hair: 'M2-56C-32-58-46-30-42-2C-41 8-36 12-35 24C-30 38-24 44-17 47C0 53 16 51 26 43C40 28 48 10 46-8C44-38 30-56 2-56Z',
    body: 'M-28 64C-62 78-118 82-132 130L-148 290H170V112C122 82 66 76 32 62C10 74-10 74-28 64Z',
  },
};

/** Long hair falls from the crown, short hair grows away from it. */
function strandsOf([, light, deep]: Partner['hair'], isLong: boolean): string {
  const random = seeded(7);
  return Array.from({ length: 420 }, () => {
    const [x, off, bend] = [random() * 2 - 1, random() * 14 - 7, random() * 16 - 8];
    const [turn, far] = [random() * Math.PI * 2, random() ** 0.5 * 60];
    const [u, v] = [4 + Math.cos(turn) * far * 0.8, -22 + Math.sin(turn) * far * 1.2];
    const line = isLong
      ? `M${2 + x * 12}-57C${x * 58}-38 ${x * 34 + off} 26 ${x * 56 + off} 66S${x * 50 + bend} 110 ${x * 60 + bend} 138`
      : `M${u} ${v}l${Math.cos(turn + off / 12) * 9} ${Math.sin(turn + off / 12) * 13}`;
    const colour = random() < 0.4 ? light : deep;
    return `<path d="${line}" stroke="${colour}" stroke-width="${0.6 + random() * 1.8}" stroke-opacity="${0.15 + random() * 0.4}"/>`;
  }).join('');
}

function fromBehind({ hair: colours, cloth, skin }: Partner, isLong: boolean): string {
  const { hair, body } = outlines[isLong ? 'long' : 'short'];
  const nape = `<path d="M-22 28L-27 78H32L26 28Z" fill="${skin}"/><path d="M-41-6C-46 20-38 42-20 52L4 36Z" fill="${skin}"/>
    <ellipse cx="-41" cy="8" rx="6.5" ry="12" fill="${skin}"/>`;
  const folds =
    'M-104 112C-84 140-80 190-92 290M-70 96C-40 130-50 200-40 290M-120 150C-100 170-96 200-112 250M60 90C40 140 50 200 30 290';
  return `<defs><clipPath id="h"><path d="${hair}"/></clipPath>
      <linearGradient id="s" x2="1" y2=".35"><stop stop-color="#fff" stop-opacity=".2"/><stop offset=".35" stop-opacity=".08"/><stop offset="1" stop-opacity=".6"/></linearGradient>
      <radialGradient id="g" cx=".34" cy=".2" r=".34"><stop stop-color="${colours[1]}" stop-opacity=".55"/><stop offset="1" stop-color="${colours[1]}" stop-opacity="0"/></radialGradient></defs>
    ${isLong ? '' : nape}<path d="${body}" fill="${cloth}"/>
    <path d="${folds}" fill="none" stroke="#000" stroke-opacity=".09" stroke-width="24"/><path d="${body}" fill="url(#s)"/>
    <path d="${hair}" fill="${colours[0]}"/><path d="${hair}" fill="url(#g)"/>
    <g clip-path="url(#h)" fill="none">${strandsOf(colours, isLong)}</g><path d="${hair}" fill="url(#s)"/>`;
}

/** What is behind somebody who moves aside, without a trace of them. */
async function groundOf(user: UserPhoto, { width, height }: Size): Promise<Photo> {
  const [photo, people] = [await user.at(), await user.people()];
  const far = Math.max(photo.width, photo.height);
  const around = blurredAround(photo, people);
  if (!people) return resize(around, width, height, 'cover');
  const calm = await resize(
    await resize(around, (photo.width / far) * 14, (photo.height / far) * 14),
    photo.width,
    photo.height,
  );
  const left = soften(grow(people, photo.width, photo.height, far / 24), photo.width, photo.height, far / 20);
  return resize(layOver(around, calm, left), width, height, 'cover');
}

/** Pixels of the longer side in which they are put together. */
const longest = 1280;

/**
 * A couple, seen over the partner's shoulder. Nobody can draw a face that passes for a photo beside a real one, but the back
 * of a head out of focus does.
 */
export const partner: Card = async ({ photo: user, size, variant }) => {
  const scale = Math.min(1, longest / Math.max(size.width, size.height));
  const [width, height] = [Math.round(size.width * scale), Math.round(size.height * scale)];
  const draft = { width, height };
  const tall = Math.min(0.27, (0.3 * width) / height);
  const hero = await placed(await freed(user, true), draft, { tall, x: 0.36, y: 0.44, isAtLeft: true });
  const { face, tall: own } = extentOf(hero);
  // As the card promises.
  const isLong = !(await looksFemale(hero.photo, face));
  const alone = layOver(await groundOf(user, draft), hero.photo, hero.mask);
  const head = (own * 1.75) / 110;
  const drawing = fromBehind(partners[variant % partners.length] as Partner, isLong);
  const aside = Math.max(width * 0.87, face.right + own * 0.95);
  const near = await Picture.fromSvg(
    `<g transform="translate(${aside} ${(face.top + face.bottom) / 2 + own * 0.1}) scale(${head}) rotate(-5)">${drawing}</g>`,
    draft,
  );
  const couple = await fromArt(toArt(alone).over(blur(near, width / 75)));
  const made = isColourless(await user.at()) ? toned(couple, grey) : couple;
  return resize(made, size.width, size.height);
};
