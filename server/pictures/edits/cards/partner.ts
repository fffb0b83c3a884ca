import { cast } from '../../../art/people/cast.ts';
import { type Person, paintPerson } from '../../../art/people/person.ts';
import { layOver } from '../../base/people.ts';
import { fromArt, type Mask, resize } from '../../base/photo.ts';
import { watercolor } from '../../techniques/watercolor.ts';
import { blurredAround } from '../background.ts';
import { type Card, extentOf, freed, placed } from './placed.ts';

/** Nobody knows who is wanted: the next picture has somebody else. */
const partners: Person[] = [
  { look: { ...cast.leo, mouth: 'happy05' }, outfit: 'shirt', colors: ['#3f6f9a'], lean: -4, mirrored: true },
  {
    look: { ...cast.noor, mouth: 'happy05' },
    outfit: 'dress',
    colors: ['#c9485a'],
    build: 0.86,
    lean: -4,
    mirrored: true,
  },
  { look: { ...cast.sam, mouth: 'happy05' }, outfit: 'sweater', colors: ['#e0b04a'], lean: -4, mirrored: true },
  {
    look: { ...cast.yuki, mouth: 'happy05' },
    outfit: 'sweater',
    colors: ['#5a9a8a'],
    build: 0.86,
    lean: -4,
    mirrored: true,
  },
];

/** A couple. The partner is drawn, so both are painted in one hand. */
export const partner: Card = async ({ photo: user, size, variant }) => {
  const { width: w, height: h } = size;
  const tall = Math.min(0.25, (0.27 * w) / h);
  const hero = await placed(await freed(user), size, { tall, x: 0.31, y: 0.45 });
  const { face, tall: own } = extentOf(hero);
  const place = { x: w * 0.71, y: (face.top + face.bottom) / 2 - own * 0.1, head: own * 1.22 };
  const drawn = await paintPerson(partners[variant % partners.length] as Person, size, place);
  const cover: Mask = drawn.coverage();
  const behind = await resize(blurredAround(await user.at(), await user.people()), w, h, 'cover');
  // In front, or long hair and a cut-off arm would hide the partner.
  const couple = layOver(layOver(behind, hero.photo, hero.mask), await fromArt(drawn), cover);
  const mask = hero.mask.map((value, at) => Math.max(value, cover[at] as number));
  return watercolor({ photo: couple, mask, faces: hero.faces }, { coarse: 0.8, pencil: 0.4 });
};
