import { scale, smooth } from '../../art/kit/color.ts';
import { Picture } from '../../art/kit/picture.ts';
import { rain } from '../../art/scenes/air.ts';
import { drifting } from '../../art/scenes/things.ts';
import type { EditReading } from '../../words/edits.ts';
import type { Season, Weather } from '../../words/table.ts';
import { closely, ownColours } from '../base/clean-cut.ts';
import { fromArt, type Mask, type Photo, toArt } from '../base/photo.ts';
import { type Seen, seen, shown } from '../base/seen.ts';
import { afar } from '../places/afar.ts';
import { backdrop, skyward } from '../places/backdrop.ts';
import { isFlashed } from '../places/flash.ts';
import type { People } from '../places/frame.ts';
import { tinted } from '../places/light.ts';
import type { Layer } from '../places/set-before.ts';
import { skyOf } from '../places/sky.ts';

/** What becomes of leaves and grass, and how far everything takes on the season's light. */
const greens: Record<Season, { leaf: (green: Seen) => Seen; light: Seen }> = {
  spring: { leaf: ([l, a, b]) => [l * 0.9 + 0.12, a * 1.1, b * 1.1], light: [0.02, 0.002, 0.004] },
  summer: { leaf: ([l, a, b]) => [l, a * 1.25, b * 1.3], light: [0.02, 0.004, 0.02] },
  autumn: { leaf: ([l, a, b]) => [l * 1.02, Math.abs(a) * 0.9 + 0.03, b * 0.9 + 0.045], light: [0, 0.006, 0.018] },
  winter: { leaf: ([l, a, b]) => [0.5 + l * 0.5, a * 0.1, b * 0.05 - 0.012], light: [0.015, -0.004, -0.02] },
};

/** How much a colour is that of leaves. */
const greenOf = ([, red, yellow]: Seen) => smooth(0.012, 0.045, -red) * smooth(-0.01, 0.03, yellow);

function recoloured({ photo, mask }: People, season: Season): Photo {
  const { leaf, light } = greens[season];
  const data = new Uint8ClampedArray(photo.data.length);
  for (let at = 0; at < mask.length; at++) {
    const own = seen(photo.data, at * 3);
    const green = greenOf(own) * (1 - (mask[at] as number));
    const turned = leaf(own);
    data.set(
      shown(
        [0, 1, 2].map(
          (part) => (own[part] as number) * (1 - green) + (turned[part] as number) * green + (light[part] as number),
        ) as Seen,
      ),
      at * 3,
    );
  }
  return { ...photo, data };
}

const flying =
  (shape: 'petal' | 'snow' | 'leaf', colors: string[], size: number, count: number): Layer['draw'] =>
  (photo) =>
    drifting(photo, { seed: 7, count, colors, size, shape });

const air: Partial<Record<Weather, Layer['draw']>> = {
  snow: flying('snow', ['#ffffff', '#eef4ff'], 0.022, 170),
  petals: flying('petal', ['#ffc4d6', '#ffe1ea', '#ff9fbf'], 0.018, 60),
  leaves: flying('leaf', ['#d8702a', '#e8a83a', '#b8402a'], 0.026, 46),
  rain: (size) => rain(size, 5),
  storm: (size) => rain(size, 5),
};
const usualAir: Partial<Record<Season, Weather>> = { spring: 'petals', autumn: 'leaves', winter: 'snow' };
const dull: readonly (Weather | undefined)[] = ['rain', 'storm'];

/** How much of what is in the air stays behind coats, too. */
const hidden = 0.15;

/** Where something in the air may be seen: behind heads, but before coats. */
function besideHeads({ photo: { width }, mask, faces }: People): Mask {
  if (!faces.length) return mask.map((cover) => 1 - cover);
  const chin = Math.max(0, ...faces.map(({ bottom }) => bottom));
  const tall = Math.max(1, ...faces.map(({ top, bottom }) => bottom - top));
  return mask.map(
    (cover, at) => 1 - cover * (hidden + (1 - hidden) * smooth(chin + tall, chin + tall * 0.1, Math.floor(at / width))),
  );
}

/** What the weather brings, before people but not before their faces. */
async function inWeather(picture: Picture, people: People, weather: Weather | undefined): Promise<Photo> {
  const draw = weather && air[weather];
  if (draw) picture.over((await draw(people.photo)).mask(besideHeads(people)));
  return fromArt(picture);
}

/** Where a season is seen at once. */
const inSeason: Record<Season, string> = {
  spring: 'a garden in spring',
  summer: 'a meadow in summer',
  autumn: 'a forest in autumn',
  winter: 'a forest in the snow',
};

/** Whether leaves or grass around people can take on another colour. */
export function isLeafy({ photo, mask }: People): boolean {
  let [open, leaves] = [1, 0];
  for (let at = 0; at < mask.length; at += 11) {
    if ((mask[at] as number) > 0.1) continue;
    open++;
    leaves += greenOf(seen(photo.data, at * 3));
  }
  return leaves > open * 0.2;
}

/** How tall a face may be, as a share of the photo: between locks that are seen closely something of the old sky would stay. */
const closeFace = 0.13;

/** The sky behind people. Many a pale wall looks like one, but none is bluish and fills all of the upper edge. */
export async function skyBehind({ photo, mask, faces }: People): Promise<Mask | undefined> {
  if (faces.some(({ top, bottom }) => bottom - top > closeFace * photo.height)) return undefined;
  const sky = await skyOf(photo);
  if (!sky || !mask.some((cover) => cover > 0.5)) return sky;
  let [red, blue, all] = [0, 0, 1];
  for (let at = 0; at < sky.length; at += 7) {
    if ((sky[at] as number) < 0.9) continue;
    red += photo.data[at * 3] as number;
    blue += photo.data[at * 3 + 2] as number;
    all++;
  }
  const top = Math.round(photo.height * 0.08) * photo.width;
  let other = 0;
  for (let at = 0; at < top; at++) other += Number((sky[at] as number) < 0.5 && (mask[at] as number) < 0.5);
  return (blue - red) / all > 2 && other < top * 0.08 ? sky : undefined;
}

/** Where people go for a time or a weather that their own place wouldn't show, such as a wall. */
export async function seasonable(people: People, reading: EditReading): Promise<string | undefined> {
  const { hour, season, weather, parts } = reading;
  // In the light of a flash, white woods would be brighter than whoever stands before them.
  if (season === 'winter' || weather === 'snow')
    return isFlashed(people) ? 'a city at night in winter' : inSeason.winter;
  if (weather === 'rain' || weather === 'storm') return 'a city in the rain';
  if (weather === 'fog') return 'a forest in the fog';
  // Whoever speaks of the sky wants to see it, and the moon.
  if (hour === 'night') return parts.includes('sky') ? 'a lake' : 'a village';
  if (season) return season === 'autumn' && isLeafy(people) ? undefined : inSeason[season];
  if (!hour || (await skyBehind(people))) return undefined;
  return hour === 'dawn' ? 'mountains' : 'a meadow';
}

/** People who were set into another place, in its weather. */
export async function outside(people: People, { weather, season }: EditReading): Promise<Photo> {
  const inAir = weather ?? (season && usualAir[season]);
  return inAir && air[inAir] ? inWeather(toArt(people.photo), people, inAir) : people.photo;
}

/** The same photo at another time of day or year, or in another weather. */
export async function inTime(people: People, { hour, season, weather }: EditReading): Promise<Photo> {
  const photo = season ? recoloured(people, season) : people.photo;
  const inAir = weather ?? (season && usualAir[season]);
  const isDull = dull.includes(inAir);
  // Only its sky is needed, and woods in the snow have none.
  const time = {
    hour: hour ?? 'day',
    season: season && season !== 'winter' ? season : 'summer',
    weather: inAir === 'snow' ? 'clear' : (inAir ?? 'clear'),
  } as const;
  const scene = skyward(afar({ ...time, place: 'meadow' }, 0));
  const level = hour === 'night' ? 0.62 : isDull ? 0.8 : 1;
  const isLit = isDull || (hour !== undefined && hour !== 'day');
  const lit = (part: Photo) => (isLit ? tinted(part, { ...scene.light, level }) : toArt(part));
  const picture = lit(photo);
  // Where no sky can be seen, the dark comes from behind.
  if (hour === 'night') picture.map((at, x, y) => scale(at, 0.4 + 0.6 * (people.mask[y * photo.width + x] as number)));
  const sky = hour || isDull ? await skyBehind(people) : undefined;
  if (sky) {
    // Its horizon lies where the land of the photo begins, so that an evening glows there.
    const foot = Math.ceil((sky.findLastIndex((cover) => cover > 0.5) + 1) / photo.width);
    const above = new Picture(photo.width, photo.height);
    above.data.set((await backdrop(scene, { width: photo.width, height: foot })).data);
    picture.over(above.mask(sky));
    // Loose hair keeps nothing of the old sky.
    const close = people.faces.length ? closely(photo, people.mask, people.faces) : people.mask;
    picture.over(lit(ownColours(photo, close)).mask(close));
  }
  return inWeather(picture, people, inAir);
}
