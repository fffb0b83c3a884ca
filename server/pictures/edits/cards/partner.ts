import { cast } from '../../../art/people/cast.ts';
import { type Person, paintPerson } from '../../../art/people/person.ts';
import { isColourless } from '../../base/colourless.ts';
import { findFaces } from '../../base/faces.ts';
import { layOver } from '../../base/people.ts';
import { fromArt, type Mask, resize } from '../../base/photo.ts';
import { looksFemale } from '../../base/sex.ts';
import { comic } from '../../techniques/comic.ts';
import { blurredAround } from '../background.ts';
import { grey, toned } from '../tones.ts';
import { type Card, extentOf, freed, placed } from './placed.ts';

const turnedTo = { lean: -4, mirrored: true };
const men: Person[] = [
  { ...turnedTo, look: { ...cast.leo, mouth: 'happy05' }, outfit: 'shirt', colors: ['#3f6f9a'] },
  { ...turnedTo, look: { ...cast.sam, mouth: 'happy05' }, outfit: 'sweater', colors: ['#e0b04a'] },
  { ...turnedTo, look: { ...cast.kai, mouth: 'happy05' }, outfit: 'shirt', colors: ['#f4efe6'] },
  { ...turnedTo, look: { ...cast.tom, mouth: 'happy05' }, outfit: 'sweater', colors: ['#4f7a5a'] },
];
const women: Person[] = [
  { ...turnedTo, build: 0.86, look: { ...cast.noor, mouth: 'happy05' }, outfit: 'dress', colors: ['#c9485a'] },
  { ...turnedTo, build: 0.86, look: { ...cast.yuki, mouth: 'happy05' }, outfit: 'sweater', colors: ['#5a9a8a'] },
  { ...turnedTo, build: 0.86, look: { ...cast.ada, mouth: 'happy05' }, outfit: 'dress', colors: ['#e0b04a'] },
  { ...turnedTo, build: 0.86, look: { ...cast.mia, mouth: 'happy05' }, outfit: 'sweater', colors: ['#f0e6d6'] },
];

/** Pixels of the longer side in which they are drawn. */
const longest = 900;

/** A couple. The partner can only be drawn, so both are drawn with one pen: beside a photo a drawing looks glued on. */
export const partner: Card = async ({ photo: user, size, variant }) => {
  const scale = Math.min(1, longest / Math.max(size.width, size.height));
  const [w, h] = [Math.round(size.width * scale), Math.round(size.height * scale)];
  const draft = { width: w, height: h };
  const tall = Math.min(0.25, (0.27 * w) / h);
  const hero = await placed(await freed(user, true), draft, { tall, x: 0.31, y: 0.45, isAtLeft: true });
  const { face, tall: own } = extentOf(hero);
  const place = { x: w * 0.71, y: (face.top + face.bottom) / 2 - own * 0.1, head: own * 1.22 };
  // As the card promises. Who would rather have somebody else asks for the next picture.
  const partners = (await looksFemale(hero.photo, face)) ? men : women;
  const drawn = await paintPerson(partners[variant % partners.length] as Person, draft, place);
  const isGrey = isColourless(await user.at());
  const behind = await resize(blurredAround(await user.at(), await user.people()), w, h, 'cover');
  const other = { photo: await fromArt(drawn), mask: drawn.coverage() as Mask };
  const faces = await findFaces(layOver(behind, other.photo, other.mask));
  const alone = layOver(behind, await comic(hero), hero.mask);
  // In front, or long hair and a cut-off arm would hide the partner.
  const beside = await comic({ ...other, faces });
  const couple = layOver(alone, isGrey ? toned(beside, grey) : beside, other.mask);
  return resize(couple, size.width, size.height);
};
