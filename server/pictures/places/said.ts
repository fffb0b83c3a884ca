import sharp from 'sharp';
import { clamp, color, linearOfByte, mix, scale } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { frame } from '../../clips/frame.ts';
import { drawLit, type Sprite } from '../../clips/scene/clay.ts';
import { rehearse } from '../../clips/scene/film.ts';
import { hours } from '../../clips/scene/light.ts';
import { places } from '../../clips/scene/places/places.ts';
import { type Script, tell } from '../../clips/scene/story.ts';
import type { Painted } from './backdrop.ts';
import type { People } from './frame.ts';
import type { Light } from './light.ts';
import type { Layer, Scene } from './set-before.ts';

/** Pieces of a place for pictures that differ: how much is seen, and from where, both as shares. */
const views = [
  [1, 0.5],
  [0.74, 0],
  [0.86, 1],
  [0.66, 0.7],
] as const;

/** The place of a clip without its actors. */
async function still(script: Script, { width, height }: Size, view: number): Promise<Picture> {
  const pixels = new Int32Array(frame.width * frame.height);
  const draw = await rehearse({ ...script, cast: [] });
  draw(1, pixels);
  const [share, across] = views[view % views.length] as (typeof views)[number];
  const fit = Math.min(frame.width / width, frame.height / height) * share;
  const piece = { width: Math.round(width * fit), height: Math.round(height * fit) };
  const left = Math.round((frame.width - piece.width) * across);
  // The horizon lies in the middle of all places.
  const top = Math.round((frame.height - piece.height) / 2);
  const whole = sharp(new Uint8Array(pixels.buffer), { raw: { ...frame, channels: 4 } }).removeAlpha();
  const seen = whole.extract({ left, top, ...piece }).resize(width, height, { fit: 'fill' });
  return Picture.fromFile(await seen.png().toBuffer());
}

function lightOf({ place, hour }: Script): Light {
  const { sun, key, around, rim, isDark } = { ...hours[hour], ...places[place].light };
  const sky = color(around);
  const [red, green, blue] = sky;
  const grey = (red + green + blue) / 3;
  return {
    // By night skin keeps more of its own colour than the land.
    key: isDark ? mix(color(key), [0.85, 0.8, 0.78], 0.5) : color(key),
    from: [Math.sign(sun.across) * 0.7, -0.45, 0.55],
    // The land of the clips lies in purple shades at dusk; brown hair would be dyed by them.
    around: scale(mix(sky, [grey, grey, grey], 0.6), 1.9),
    rim: scale(color(rim), isDark ? 1.1 : 1.5),
    // Dusk and night of the clips would leave faces in the dark.
    level: 1.2,
  };
}

/** Right, left or between them, as a share of the width: where people leave most room, and nothing else stands yet. */
function freePlace({ mask, photo: { width, height } }: People, index: number): number {
  const covered = (across: number) => {
    let sum = 0;
    for (let y = 0; y < height * 0.6; y += 4)
      for (const off of [-0.08, 0, 0.08]) sum += mask[y * width + Math.round((across + off) * width)] as number;
    return sum;
  };
  const places = [0.8, 0.2, 0.5].sort((a, b) => covered(a) - covered(b));
  return places[index % places.length] as number;
}

/** How far down something behind people is seen there at most: to their shoulders, as a share of the height. */
function openTo({ mask, photo: { width, height } }: People, across: number): number {
  const ends = [-0.08, -0.04, 0, 0.04, 0.08].map((off) => {
    const column = Math.round((across + off) * width);
    let row = 0;
    while (row < height && (mask[row * width + column] as number) < 0.5) row++;
    return row / height;
  });
  return Math.max(...ends);
}

/**
 * What a clip would show in a place: animals and things, but nobody else. Birds and balloons fly behind the people; from
 * afar, the others stand behind them too.
 */
export function thingsOf(
  { cast, hour, season, place }: Script,
  isFar: boolean,
): Required<Pick<Scene, 'behind' | 'front'>> {
  const light = { ...hours[hour], ...places[place].light };
  const [behind, front]: [Layer[], Layer[]] = [[], []];
  for (const [index, { thing, does, tint }] of cast.filter(({ thing }) => !thing.isPerson).entries()) {
    const [wide, high] = thing.box;
    if (thing.stands === 'behind') {
      // Houses and trees are as large as they are, and stand where people leave room for them.
      const draw: Layer['draw'] = async (size, people) => {
        const width = (thing.wide ?? (thing.tall * wide) / high) * size.height;
        const tall = thing.tall * size.height * Math.min(1, (0.5 * size.width) / width);
        const sprite = await drawLit(thing.draw({ beat: 0.2, does, tint, light, season }), thing.box, tall, light, 1);
        return pictureOf(sprite, size, size.width * (people ? freePlace(people, index) : 0.8), size.height * 0.68);
      };
      behind.push({ draw });
      continue;
    }
    const flies = thing.lives === 'air' || thing.lives === 'sky';
    const draw: Layer['draw'] = async (size, people) => {
      const tall = Math.min(0.4, thing.tall * 1.3, (0.4 * size.width * high) / wide / size.height);
      const drawing = thing.draw({ beat: 0.2, does, tint, light, season });
      const sprite = await drawLit(drawing, thing.box, tall * size.height, light, size.width / 900);
      const free = (flies || isFar) && people ? freePlace(people, index) : index % 2 ? 0.2 : 0.8;
      // Near the edge more of it is seen beside the people.
      const across = isFar && !flies ? 0.5 + (free - 0.5) * 1.2 : free;
      const ground = isFar && people ? clamp(openTo(people, across) + tall * 0.12, 0.45, 0.8) : 0.985;
      return pictureOf(sprite, size, size.width * across, size.height * (flies ? 0.05 + tall : ground));
    };
    (flies || isFar ? behind : front).push({ draw });
  }
  return { behind, front };
}

/** Puts a lit drawing into an empty picture: its middle, and its foot. */
function pictureOf({ frames, width, height }: Sprite, size: Size, middle: number, foot: number): Picture {
  const picture = new Picture(size.width, size.height);
  const bytes = new Uint8Array((frames[0] as Int32Array).buffer);
  const [x0, y0] = [Math.round(middle - width / 2), Math.round(foot - height)];
  for (let y = Math.max(0, -y0); y < Math.min(height, size.height - y0); y++) {
    for (let x = Math.max(0, -x0); x < Math.min(width, size.width - x0); x++) {
      const [from, to] = [(y * width + x) * 4, ((y + y0) * size.width + x + x0) * 4];
      const cover = bytes[from + 3] as number;
      if (cover === 0) continue;
      for (let part = 0; part < 3; part++) {
        const byte = Math.min(255, Math.round(((bytes[from + part] as number) * 255) / cover));
        picture.data[to + part] = ((linearOfByte[byte] as number) * cover) / 255;
      }
      picture.data[to + 3] = cover / 255;
    }
  }
  return picture;
}

/**
 * A scene of what a sentence speaks of: its place, hour, season and weather, and the things that it names. Each view shows
 * another piece of it.
 */
export function placeOf(said: string | Partial<Script>, view = 0, isFar = false): Scene & Painted {
  const script = typeof said === 'string' ? tell(said) : { ...tell(''), ...said };
  const { place, hour, season, weather, hasAurora } = script;
  return {
    name: ['said', place, hour, season, weather, hasAurora, view].join('-'),
    paint: (size) => still(script, size, view),
    soft: 0.012,
    light: lightOf(script),
    ...thingsOf(script, isFar),
    finish: { bloom: 0.25, exposure: 1.05 },
  };
}
