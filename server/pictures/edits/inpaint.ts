import { createHash } from 'node:crypto';
import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { castOf, type Role } from '../../clips/scene/casting.ts';
import { colorOf } from '../../words/colors.ts';
import { type EditReading, readEdit } from '../../words/edits.ts';
import type { Color } from '../../words/table.ts';
import { layOver } from '../base/people.ts';
import { type Area, fromArt, type Mask, type Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { apart, type Seen, seen, shown, typical } from '../base/seen.ts';
import { isColourless } from '../mending/fading.ts';
import { Refusal } from '../order.ts';
import { backdrop } from '../places/backdrop.ts';
import { placeOf } from '../places/said.ts';
import type { Recipe } from '../recipe.ts';
import { ofHex } from '../tools/colours.ts';
import type { UserPhoto } from '../user-photo.ts';
import { paintedIn, withoutPainted } from './removal.ts';
import { stand } from './standing.ts';
import { grey, toned } from './tones.ts';

const longest = 1280;

function boxOf(mask: Mask, { width }: Size): Area {
  let [left, top, right, bottom] = [width, mask.length, 0, 0];
  for (let at = 0; at < mask.length; at++) {
    if ((mask[at] as number) < 0.5) continue;
    const [x, y] = [at % width, Math.floor(at / width)];
    [left, top, right, bottom] = [Math.min(left, x), Math.min(top, y), Math.max(right, x), Math.max(bottom, y)];
  }
  return { left, top, width: right - left + 1, height: bottom - top + 1 };
}

/** How much of the painted area a thing fills, picture by picture. */
const fillings = [0.96, 0.82, 0.9, 0.7];

/** Puts what the words name into the painted area, as often as they say. */
async function withThing(ground: Photo, area: Area, role: Role, reading: EditReading, turn: number): Promise<Photo> {
  const [wide, high] = role.thing.box;
  const count = Math.min(5, role.count);
  const share = fillings[turn % 4] as number;
  const room = area.width / (1 + (count - 1) * 0.75);
  const tall = Math.min(area.height, (room * high) / wide) * share;
  let photo = ground;
  for (let index = 0; index < count; index++) {
    const across = count === 1 ? 0.5 : (index * 0.75 * room + room / 2) / area.width;
    const isBack = index % 2 === 1;
    const lift = (area.height - tall) * (turn % 2 ? 0.5 : 0.08);
    const foot = area.top + area.height - lift - (isBack ? tall * 0.12 : 0);
    const isTurned = (turn + index) % 2 === 1;
    const spot = { x: area.left + area.width * across, foot, tall, beat: (turn * 0.3 + index * 0.2) % 1, isTurned };
    photo = await stand(photo, role, spot, reading);
  }
  return photo;
}

/** The same thing in another colour. A hasty stroke leaves alone what looks unlike most of the painted area. */
function recoloured(photo: Photo, painted: Mask, name: Color, turn: number): Photo {
  const inside = [...painted.keys()].filter((at) => (painted[at] as number) > 0.6);
  const colours = inside.filter((_, at) => at % 7 === 0).map((at) => seen(photo.data, at * 3));
  const some = typical(colours, 4);
  const near = (model: Seen) => colours.filter((one) => apart(one, model, 0.4) < 0.12).length;
  const main = some.toSorted((a, b) => near(b) - near(a))[0] as Seen;
  const [light, red, yellow] = ofHex(colorOf[name]);
  const [lighter, richer] = (
    [
      [0, 1],
      [0.09, 0.85],
      [-0.1, 1.1],
      [0.04, 0.6],
    ] as const
  )[turn % 4] as [number, number];
  const data = photo.data.slice();
  for (let at = 0; at < painted.length; at++) {
    if ((painted[at] as number) < 0.004) continue;
    const own = seen(photo.data, at * 3);
    const cover = (painted[at] as number) * smooth(0.3, 0.18, apart(own, main, 0.4));
    const base = main[0] + (light + lighter - main[0]) * 0.75;
    const colour = shown([Math.min(0.98, Math.max(0.03, base + own[0] - main[0])), red * richer, yellow * richer]);
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] = (photo.data[at * 3 + part] as number) * (1 - cover) + (colour[part] as number) * cover;
  }
  return { ...photo, data };
}

/** The share of the painted area that lies on people. */
function onPeople(painted: Mask, people: Mask | undefined): number {
  let [both, all] = [0, 1e-6];
  for (let at = 0; at < painted.length; at++) {
    all += painted[at] as number;
    both += (painted[at] as number) * (people?.[at] ?? 0);
  }
  return both / all;
}

/** The photo without what was painted over, once for all four pictures. */
function cleared(user: UserPhoto, painted: Mask): Promise<Photo> {
  const name = createHash('sha1').update(new Uint8Array(painted.buffer)).digest('hex');
  return user.find(`without-${name}`, () => withoutPainted(user, painted, longest));
}

/** Paints a part of a photo anew: a thing, a place or a colour, as the words say. */
export const inpaint: Recipe = async (brief) => {
  const { photo: user, prompt, variant } = brief;
  const photo = await user.at(longest);
  const painted = await paintedIn(brief, photo);
  const reading = readEdit(prompt);
  const [role] = castOf(reading);
  const people = await user.people(longest);
  const worn = onPeople(painted, people);
  const { place, hour, season, weather, paints } = reading;

  if (role) {
    // On clothes it's a print; anywhere else it takes the place of what was there.
    const ground = worn > 0.6 ? photo : await cleared(user, painted);
    const made = await withThing(ground, boxOf(painted, photo), role, reading, variant);
    return layOver(photo, isColourless(photo) ? toned(made, grey) : made, painted);
  }
  if (place || hour || season || weather) {
    const view = await fromArt(await backdrop(placeOf(prompt, variant), photo));
    // A finger that slips over somebody doesn't mean them.
    const area = people && worn < 0.4 ? painted.map((value, at) => value * (1 - (people[at] as number))) : painted;
    const soft = soften(area, photo.width, photo.height, photo.width / 300);
    return layOver(
      photo,
      view,
      area.map((value, at) => value * smooth(0.3, 0.9, soft[at] as number)),
    );
  }
  const [paint] = paints;
  if (!paint) throw new Refusal(`Nobody here can paint “${prompt}”.`);
  return recoloured(photo, painted, paint.color, variant);
};
