import sharp from 'sharp';
import type { Size } from '../../server/art/kit/picture.ts';
import { splitPeople } from '../../server/pictures/base/people.ts';
import { drawnMask, type Mask } from '../../server/pictures/base/photo.ts';
import { grow } from '../../server/pictures/base/planes.ts';
import { subjectOf } from '../../server/pictures/base/subject.ts';
import { UserPhoto } from '../../server/pictures/user-photo.ts';
import { row } from './pictures.ts';
import type { Families } from './row.ts';

const inTheMiddle = ({ width, height }: Size): Promise<Mask> => {
  const thick = Math.min(width, height) / 8;
  return drawnMask(
    `<path d="M${width * 0.4} ${height * 0.55}h${width * 0.2}" stroke="#000" stroke-width="${thick}" stroke-linecap="round"/>`,
    { width, height },
  );
};

/** Somebody of a group, or else what the photo is of, as a finger paints over it: a little more than the thing itself. */
async function oneOf(user: UserPhoto): Promise<Mask> {
  const [photo, faces, subject] = [await user.at(), await user.faces(), await subjectOf(user, 1024)];
  if (!subject) return inTheMiddle(photo);
  const owners = faces.length > 1 ? await splitPeople(photo, subject.mask, faces) : undefined;
  const one = owners ? subject.mask.map((cover, at) => (owners[at] === faces.length - 1 ? cover : 0)) : subject.mask;
  return grow(one, photo.width, photo.height, Math.max(photo.width, photo.height) / 80);
}

/** Keeps what is painted over beside the picture that is made with it. */
export const painted = (paint: (user: UserPhoto) => Promise<Mask>) => async (photo: string, target: string) => {
  const user = await UserPhoto.open(photo);
  const { width, height } = await user.at();
  const bytes = Uint8Array.from(await paint(user), (cover) => cover * 255);
  await sharp(bytes, { raw: { width, height, channels: 1 } }).toFile(target);
  return target;
};

/** Tools that are told where, or in words what. */
export const edits: Families = {
  Removal: [
    row('Somebody, or the thing', '30004', {}, painted(oneOf)),
    row(
      'A stroke in the middle',
      '30004',
      {},
      painted(async (user) => inTheMiddle(await user.at())),
    ),
  ],
  Background: ['a beach at sunset', 'a street in Paris', 'a forest in the snow', 'white', 'blurred background'].map(
    (prompt) => row(prompt, '30006', { prompt }),
  ),
};
