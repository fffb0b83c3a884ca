import { finish } from '../../../art/kit/finish.ts';
import type { Size } from '../../../art/kit/picture.ts';
import { layOver } from '../../base/people.ts';
import { drawnMask, fromArt, type Photo } from '../../base/photo.ts';
import { closeUp } from '../../looks/close-up.ts';
import { together } from '../../looks/together.ts';
import { viewed } from '../../places/views.ts';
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

/** A couple, of one photo or of one of each. Nobody is made up: a drawn partner never passes for a real one. */
export const partner: Card = (brief) =>
  brief.others[0] ? medallions([brief.photo, brief.others[0]], brief.size) : together(brief);
