import type { Style } from '../../words/table.ts';
import { isColourless } from '../base/colourless.ts';
import { type Photo, resize } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { laid } from '../places/frame.ts';
import type { Brief, Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { UserPhoto } from '../user-photo.ts';
import { areInLampLight } from './lamp-light.ts';

const looks: Record<Style, () => Promise<Recipe>> = {
  painting: async () => (await import('../looks/old-master.ts')).oldMaster,
  watercolor: async () => (await import('../looks/watercolor.ts')).watercolor,
  comic: async () => (await import('../looks/comic-hero.ts')).comicHero,
  sketch: async () => (await import('../looks/charcoal.ts')).charcoal,
  pixels: async () => (await import('../looks/pixel-quest.ts')).pixelQuest,
  clay: async () => (await import('../looks/toy-world.ts')).toyWorld,
  vintage: async () => (await import('../looks/film.ts')).summerOf77,
  sharper: async () => (await import('../looks/enhance.ts')).enhance,
  restored: async () => (await import('../looks/restore.ts')).restore,
};

/** Just too weak for a place of the look's own, which comes earlier with films. */
const [inPlace, ofFilm, usual] = [0.39, 0.2, 0.5];
/** In which photos are looked at. */
const viewed = 1024;

/**
 * The picture in one of the studio's looks. People who went elsewhere for the same sentence stay there; `isUntouched`: nothing in
 * the photo was changed yet.
 */
export async function styled(
  people: People,
  style: Style,
  brief: Brief,
  { isElsewhere, isUntouched }: { isElsewhere: boolean; isUntouched: boolean },
): Promise<Photo> {
  const { width, height } = people.photo;
  const scale = Math.min(1, viewed / Math.max(width, height));
  const size = { width: Math.round(width * scale), height: Math.round(height * scale) };
  // What is known of the user's photo needn't be found again.
  const photo = isUntouched
    ? brief.photo
    : await UserPhoto.of(scale < 1 ? await laid(people, size, { scale, x: 0, y: 0 }) : people);
  const made = await (await looks[style]())({
    ...brief,
    photo,
    // In coloured light people look best where it comes from.
    strength: style === 'vintage' ? ofFilm : isElsewhere || areInLampLight(people) ? inPlace : usual,
    size: { width, height },
  });
  if (style === 'restored' && isColourless(people.photo) && isColourless(made))
    throw new Refusal('Nothing could be changed. Choose another photo.');
  return made.width === width && made.height === height ? made : resize(made, width, height, 'cover');
}
