import { blur } from '../../../art/kit/blur.ts';
import { finish } from '../../../art/kit/finish.ts';
import { Picture, type Size } from '../../../art/kit/picture.ts';
import { seeded } from '../../../art/kit/random.ts';
import { layOver } from '../../base/people.ts';
import { drawnMask, fromArt, type Photo } from '../../base/photo.ts';
import { closeUp } from '../../looks/close-up.ts';
import { needCompany } from '../../looks/company.ts';
import { at, awayTo } from '../../places/in-place.ts';
import type { Layer } from '../../places/set-before.ts';
import { inView, viewed } from '../../places/views.ts';
import { Refusal } from '../../refusal.ts';
import { drawnOver } from '../../techniques/ground.ts';
import { flat } from '../../techniques/inks.ts';
import { paste } from '../../techniques/panel.ts';
import type { UserPhoto } from '../../user-photo.ts';
import type { Card } from './placed.ts';

const heart = 'M0 46C-62 6-54-44-24-44C-8-44 0-30 0-22C0-30 8-44 24-44C54-44 62 6 0 46Z';

/** The radius of two circles, and their middles: as large as they fit into a picture, the second one lower if there's room. */
function circlesIn({ width, height }: Size): { radius: number; middles: [x: number, y: number][] } {
  const edge = width * 0.03;
  let radius = Math.min(width, height) / 2 - edge;
  const room = () => [width, height].map((side) => side - 2 * (radius + edge)) as [number, number];
  while (Math.hypot(...room()) < 1.96 * radius) radius *= 0.98;
  const across = room()[0];
  const down = Math.sqrt(Math.max(0, (1.96 * radius) ** 2 - across ** 2));
  const middles = [-0.5, 0.5].map((side): [number, number] => [width / 2 + side * across, height / 2 + side * down]);
  return { radius, middles };
}

/** Two medallions, with a heart where they meet. */
async function medallions(photos: readonly UserPhoto[], size: Size): Promise<Photo> {
  const { radius, middles } = circlesIn(size);
  const across = Math.floor(2 * radius);
  let page = await fromArt(finish(await viewed({ view: 'party-3' }, size, false)));
  for (const [at, photo] of photos.entries()) {
    const [x, y] = middles[at] as [number, number];
    const shown = flat(size, [0, 0, 0]);
    paste(shown, await closeUp(photo, across), Math.floor(x - radius), Math.floor(y - radius));
    page = layOver(page, shown, await drawnMask(`<circle cx="${x}" cy="${y}" r="${radius * 0.97}"/>`, size));
  }
  const over = await drawnOver(size, ({ w }) => {
    const unit = w / size.width;
    const rings = middles.map(
      ([x, y]) =>
        `<circle cx="${x * unit}" cy="${y * unit}" r="${radius * 0.97 * unit}" fill="none" stroke="#fff6ea" stroke-width="12"/>`,
    );
    const heartSize = (radius * unit) / 190;
    return `${rings.join('')}<path transform="translate(${w / 2} ${(size.height / 2) * unit}) scale(${heartSize})" d="${heart}" fill="#e0284a" stroke="#fff6ea" stroke-width="9"/>`;
  });
  return layOver(page, over.photo, over.mask);
}

const places = ['beach-dusk-1', 'flowers-dusk-1', 'party-3', 'lake-dusk-2'] as const;

/** Lamps far out of focus, as a lens with a heart cut into its cap shows them. */
const heartsOfLight: Layer = {
  isLight: true,
  draw: async ({ width, height }, _, isMirrored) => {
    const random = seeded(isMirrored ? 8 : 3);
    const side = Math.min(width, height);
    const hearts = Array.from({ length: 22 }, (_, at) => {
      const [x, y] = [((at * 0.618 + 0.1 * random()) % 1) * width, height * 0.75 * random()];
      const size = side * (0.0006 + 0.0011 * random());
      const colour = ['#ff5a78', '#ff8f6a', '#ff4f9a', '#ffb38a'][at % 4];
      return `<path transform="translate(${x} ${y}) rotate(${(random() - 0.5) * 24}) scale(${size})" d="${heart}" fill="${colour}" fill-opacity="${0.22 + 0.3 * random()}"/>`;
    });
    return blur(await Picture.fromSvg(hearts.join(''), { width, height }), side * 0.004);
  },
};

const inLove = awayTo((turn) => ({ ...inView(at(turn, places)), behind: [heartsOfLight] }));

/** How small a face may be beside the largest one: who is smaller only passes by. */
const smallest = 0.5;

/** A couple, of one photo or of one of each. Nobody is made up: a drawn partner never passes for a real one. */
export const partner: Card = async (brief) => {
  const { photo, others, size } = brief;
  if (others[0]) return medallions([photo, others[0]], size);
  const tall = (await photo.faces()).map(({ top, bottom }) => bottom - top);
  if (tall.filter((one) => one > Math.max(...tall) * smallest).length > 2)
    throw new Refusal('Choose a photo of two people, or one photo of each.');
  await needCompany(photo, 'Choose a photo of two people, or one photo of each.');
  return inLove(brief);
};
