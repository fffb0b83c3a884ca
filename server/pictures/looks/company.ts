import type { Face } from '../base/faces.ts';
import type { Photo } from '../base/photo.ts';
import { type Box, thingsIn } from '../base/things.ts';
import { areApart } from '../places/at-home.ts';
import { type Reason, Refusal } from '../refusal.ts';
import type { UserPhoto } from '../user-photo.ts';

const areaOf = ({ left, right, top, bottom }: Box) => Math.max(0, right - left) * Math.max(0, bottom - top);

/** How much of the smaller of two frames lies within the other: most of it, if both are of the same person. */
const shared = (a: Box, b: Box) =>
  areaOf({
    left: Math.max(a.left, b.left),
    right: Math.min(a.right, b.right),
    top: Math.max(a.top, b.top),
    bottom: Math.min(a.bottom, b.bottom),
  }) / Math.min(areaOf(a), areaOf(b));

/** How many people a photo is of. Who turns away has no face, but a figure. */
function countPeople(user: UserPhoto): Promise<number> {
  return user.find('company', async () => {
    const faces = await user.faces();
    const heights = faces.map(({ top, bottom }) => bottom - top);
    const near = heights.filter((tall) => tall > Math.max(...heights) * 0.7).length;
    const people: Box[] = [];
    const found = (await thingsIn(user)).filter(({ kind }) => kind === 0);
    for (const one of found.sort((a, b) => areaOf(b) - areaOf(a)))
      if (areaOf(one) > areaOf(people[0] ?? one) * 0.35 && people.every((other) => shared(one, other) < 0.7))
        people.push(one);
    return Math.max(near, people.length);
  });
}

/** Some looks are for several people: one alone would not be what their name promises. */
export async function needCompany(user: UserPhoto, reason: Reason): Promise<void> {
  if ((await countPeople(user)) < 2) throw new Refusal(reason);
}

/** Refuses a group with a hole in its middle for looks that set people somewhere else. */
export function needCloseness(faces: readonly Face[]): void {
  if (areApart(faces)) throw new Refusal('Choose a close photo that shows the face from the front.');
}

/** Whether two photos came side by side as one: each is half as high again as it is wide, and there's a cut between them. */
export function isJoined({ data, width, height }: Photo): boolean {
  if (Math.abs(width * 3 - height * 4) > 8) return false;
  const middle = Math.floor(width / 2);
  const steps: number[] = [];
  for (let x = middle - 12; x < middle + 12; x++) {
    let sum = 0;
    for (let y = 0; y < height; y += 2) {
      const at = (y * width + x) * 3;
      for (let part = at; part < at + 3; part++) sum += Math.abs((data[part + 3] as number) - (data[part] as number));
    }
    steps.push(sum);
  }
  const cut = Math.max(...steps.slice(9, 15));
  const usual = [...steps.slice(0, 9), ...steps.slice(15)].sort((a, b) => a - b);
  return cut > 2.5 * (usual[usual.length >> 1] as number) + height * 4;
}
