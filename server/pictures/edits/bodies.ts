import type { Face } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { see } from '../base/parts.ts';
import { splitPeople } from '../base/people.ts';
import { drawnMask, type Mask, type Photo, resizeMask } from '../base/photo.ts';
import { pieces } from '../base/planes.ts';
import type { View } from '../base/vision.ts';
import type { UserPhoto } from '../user-photo.ts';

/** What the net sees at once: the whole photo, then squares that lie over each other. */
function viewsOf({ width: w, height: h }: Photo): View[] {
  const side = Math.min(w, h) * 0.62;
  const along = (length: number) => {
    const count = Math.ceil((length / side) * 1.25);
    return Array.from({ length: count }, (_, at) => side / 2 + ((length - side) * at) / (count - 1));
  };
  const squares = along(w).flatMap((x) => along(h).map((y) => ({ x, y, width: side, height: side })));
  return [{ x: w / 2, y: h / 2, width: w, height: h }, ...squares];
}

/**
 * All people, also those who turn away or whom the photo's edge has cut. Now and then something else passes for somebody:
 * good enough to know what to spare.
 */
export function everybody(user: UserPhoto): Promise<Mask> {
  return user.find('everybody', async () => {
    const photo = await user.at();
    const { width: w, height: h } = photo;
    const [sum, views] = [new Float32Array(w * h), new Float32Array(w * h)];
    for (const view of viewsOf(photo)) {
      const { person } = await see(photo, view);
      const [wide, high] = [Math.round(view.width), Math.round(view.height)];
      const found = await resizeMask(person, { width: 256, height: 256 }, wide, high);
      const [left, top] = [Math.floor(view.x - view.width / 2), Math.floor(view.y - view.height / 2)];
      for (let y = Math.max(0, -top); y < high && top + y < h; y++)
        for (let x = Math.max(0, -left); x < wide && left + x < w; x++) {
          const at = (top + y) * w + left + x;
          sum[at] = (sum[at] as number) + (found[y * wide + x] as number);
          views[at] = (views[at] as number) + 1;
        }
    }
    const people = await user.people();
    const seen = sum.map((value, at) => value / (views[at] as number));
    // Where no face is, a shadow below a cup may pass for somebody.
    const least = seen.length * (people ? 0.003 : 0.03);
    const specks = pieces(new Uint8Array(seen.map((value) => (value > 0.5 ? 1 : 0))), w).filter(
      ({ length }) => length < least,
    );
    for (const at of specks.flat()) seen[at] = 0;
    return seen.map((value, at) => Math.max(people?.[at] ?? 0, value));
  });
}

/** Whether a stroke covers somebody's face: who does that wants all of them gone. */
async function isCovered(face: Face, stroke: Mask, photo: Photo): Promise<boolean> {
  const oval = await drawnMask(`<polygon points="${polygon(face, rings.oval)}"/>`, photo);
  const covered = oval.reduce((sum, value, at) => sum + value * (stroke[at] as number), 0);
  return covered > 0.6 * oval.reduce((sum, value) => sum + value, 1);
}

/** 1 for those who were painted over, 2 for those who stay, in the size of `user.at()`. */
export async function toldApart(user: UserPhoto, stroke: Mask): Promise<{ who: Uint8Array; isAnyoneOut: boolean }> {
  const [photo, all, faces] = [await user.at(), await everybody(user), await user.faces()];
  const owners = faces.length ? await splitPeople(photo, all, faces) : new Int8Array(all.length).fill(-1);
  const bodies = faces.map((): number[] => []);
  const others = new Uint8Array(all.length);
  for (const [at, owner] of owners.entries()) {
    if (owner >= 0) bodies[owner]?.push(at);
    else if ((all[at] as number) > 0.4) others[at] = 1;
  }
  const who = new Uint8Array(all.length);
  let isAnyoneOut = false;
  for (const [index, body] of [...bodies, ...pieces(others, photo.width)].entries()) {
    const face = faces[index];
    const covered = body.reduce((sum, at) => sum + (stroke[at] as number), 0);
    const isOut = face ? await isCovered(face, stroke, photo) : covered > body.length * 0.6;
    // A speck is nobody, but belongs to whoever it lies on.
    if (isOut && body.length > all.length * 0.002) isAnyoneOut = true;
    for (const at of body) who[at] = isOut ? 1 : 2;
  }
  return { who, isAnyoneOut };
}
