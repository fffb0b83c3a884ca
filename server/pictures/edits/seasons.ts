import { scale, smooth } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { clouds } from '../../art/kit/random.ts';
import { rain } from '../../art/scenes/air.ts';
import { drifting } from '../../art/scenes/things.ts';
import { tell } from '../../clips/scene/story.ts';
import type { EditReading } from '../../words/edits.ts';
import type { Season, Weather } from '../../words/table.ts';
import { closely, ownColours } from '../base/clean-cut.ts';
import { fromArt, type Mask, type Photo, toArt } from '../base/photo.ts';
import { type Seen, seen, shown } from '../base/seen.ts';
import { afar } from '../places/afar.ts';
import { backdrop, skyward } from '../places/backdrop.ts';
import type { People } from '../places/frame.ts';
import { tinted } from '../places/light.ts';
import { openPlace } from '../places/said.ts';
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

const haze = (size: Size) => {
  const picture = new Picture(size.width, size.height);
  for (let at = 0; at < size.width * size.height; at++) {
    const [u, v] = [(at % size.width) / size.width, Math.floor(at / size.width) / size.height];
    const cover = 0.3 + 0.5 * clouds(u * 2.5, v * 5, 4, 3) * smooth(0, 0.5, v);
    picture.data.set([0.62 * cover, 0.66 * cover, 0.7 * cover, cover], at * 4);
  }
  return picture;
};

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
  fog: async (size) => haze(size),
};
const usualAir: Partial<Record<Season, Weather>> = { spring: 'petals', autumn: 'leaves', winter: 'snow' };
const dull: readonly (Weather | undefined)[] = ['rain', 'storm', 'fog'];

/** Where something in the air may be seen: behind heads, but before coats. */
function besideHeads({ photo: { width }, mask, faces }: People, hidden: number): Mask {
  const chin = Math.max(0, ...faces.map(({ bottom }) => bottom));
  const tall = Math.max(1, ...faces.map(({ top, bottom }) => bottom - top));
  return mask.map(
    (cover, at) => 1 - cover * (hidden + (1 - hidden) * smooth(chin + tall, chin + tall * 0.1, Math.floor(at / width))),
  );
}

/** What the weather brings, before people but not before their faces. */
async function inWeather(picture: Picture, people: People, weather: Weather | undefined): Promise<Photo> {
  const draw = weather && air[weather];
  if (draw) picture.over((await draw(people.photo)).mask(besideHeads(people, weather === 'fog' ? 0.8 : 0.15)));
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

/** Where people go for a time or a weather that their own place wouldn't show, such as a wall. */
export async function seasonable(people: People, { hour, season, weather }: EditReading): Promise<string | undefined> {
  if (season === 'winter' || weather === 'snow') return inSeason.winter;
  if (weather === 'rain' || weather === 'storm') return 'a street in the rain';
  if (hour === 'night') return 'a village';
  if (season) return season === 'autumn' && isLeafy(people) ? undefined : inSeason[season];
  return hour && hour !== 'day' && !(await skyOf(people.photo)) ? `a meadow at ${hour}` : undefined;
}

/** People who were set into another place, in its weather. */
export const outside = (people: People, { weather, season }: EditReading): Promise<Photo> =>
  inWeather(toArt(people.photo), people, weather ?? (season && usualAir[season]));

/** The same photo at another time of day or year, or in another weather. */
export async function inTime(people: People, { hour, season, weather }: EditReading): Promise<Photo> {
  const photo = season ? recoloured(people, season) : people.photo;
  const inAir = weather ?? (season && usualAir[season]);
  const isDull = dull.includes(inAir);
  const time = { hour: hour ?? 'day', season: season ?? 'summer', weather: inAir ?? 'clear' };
  const scene = openPlace({ place: 'meadow', ...time });
  const level = hour === 'night' ? 0.62 : isDull ? 0.8 : 1;
  const picture = hour || isDull ? tinted(photo, { ...scene.light, level }) : toArt(photo);
  // Where no sky can be seen, the dark comes from behind.
  if (hour === 'night') picture.map((at, x, y) => scale(at, 0.4 + 0.6 * (people.mask[y * photo.width + x] as number)));
  const sky = hour || isDull ? await skyOf(people.photo) : undefined;
  if (sky) {
    picture.over((await backdrop(skyward(afar({ ...tell(''), place: 'sea', ...time }, 0)), photo)).mask(sky));
    // Loose hair keeps nothing of the old sky.
    const close = people.faces.length ? closely(photo, people.mask, people.faces) : people.mask;
    picture.over(tinted(ownColours(photo, close), { ...scene.light, level }).mask(close));
  }
  return inWeather(picture, people, inAir);
}
