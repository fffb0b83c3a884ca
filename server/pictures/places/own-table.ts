import { smooth } from '../../art/kit/color.ts';
import { layOver } from '../base/people.ts';
import { resize } from '../base/photo.ts';
import { areaOf, type Thing, thingsIn } from '../base/things.ts';
import type { UserPhoto } from '../user-photo.ts';
import type { People } from './frame.ts';

const diningTable = 60;
/** How much of a photo the table of a group takes at least, and how softly its far end begins, in heights. */
const [least, soft] = [0.12, 0.012];

const scaled = (thing: Thing, by: number): Thing => ({
  ...thing,
  left: thing.left * by,
  right: thing.right * by,
  top: thing.top * by,
  bottom: thing.bottom * by,
});

/** A group around a table that reaches down to the photo's lower edge, with that table: only what is behind it stays behind. */
export async function withOwnTable(user: UserPhoto, people: People): Promise<People | undefined> {
  const { photo, mask, faces } = people;
  const { width, height } = photo;
  const whole = await user.at();
  const scale = width / whole.width;
  if (faces.length < 2 || Math.abs(height - whole.height * scale) > 2) return undefined;
  const [table] = (await thingsIn(user))
    .map((thing) => scaled(thing, scale))
    .filter(
      (thing) =>
        thing.kind === diningTable &&
        thing.bottom > height * 0.85 &&
        areaOf(thing) > width * height * least &&
        // Who sits at it looks over it.
        faces.every(({ top }) => top < thing.top),
    )
    .sort((a, b) => areaOf(b) - areaOf(a));
  if (!table) return undefined;
  const cover = mask.map((own, at) => {
    const y = Math.floor(at / width);
    return Math.max(own, smooth(table.top - soft * height, table.top + soft * height, y));
  });
  return { ...people, photo: layOver(await resize(whole, width, height), photo, mask), mask: cover };
}
