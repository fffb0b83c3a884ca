import { clamp, linearOfByte } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { drawLit, type Sprite } from '../../clips/scene/clay.ts';
import { hours } from '../../clips/scene/light.ts';
import { places } from '../../clips/scene/places/places.ts';
import type { Script } from '../../clips/scene/story.ts';
import type { People } from './frame.ts';
import type { Layer, Scene } from './set-before.ts';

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

/** How far down something behind people is seen there, from one side to the other, as shares of the height. */
function openTo({ mask, photo: { width, height } }: People, across: number): number[] {
  return [-0.08, -0.04, 0, 0.04, 0.08].map((off) => {
    const column = Math.round((across + off) * width);
    let row = 0;
    while (row < height && (mask[row * width + column] as number) < 0.5) row++;
    return row / height;
  });
}

/** How much of something people hide: of a camel, only its hump may be seen between two heads. */
function hidden({ data }: Picture, { mask }: People): number {
  let [all, behind] = [1e-6, 0];
  for (let at = 0; at < mask.length; at += 7) {
    const own = data[at * 4 + 3] as number;
    all += own;
    behind += own * (mask[at] as number);
  }
  return behind / all;
}

/** What a clip would show in a place, behind people: animals and things, but nobody else. Birds and balloons fly. */
export function thingsOf({ cast, hour, season, place }: Script): Required<Pick<Scene, 'behind'>> {
  const light = { ...hours[hour], ...places[place].light };
  const behind = cast
    .filter(({ thing }) => !thing.isPerson)
    .map(({ thing, does, tint }, index): Layer => {
      const [wide, high] = thing.box;
      const drawing = thing.draw({ beat: 0.2, does, tint, light, season });
      if (thing.stands === 'behind') {
        // Houses and trees are as large as they are, and stand where people leave room for them.
        const draw: Layer['draw'] = async (size, people) => {
          const width = (thing.wide ?? (thing.tall * wide) / high) * size.height;
          const tall = thing.tall * size.height * Math.min(1, (0.5 * size.width) / width);
          const sprite = await drawLit(drawing, thing.box, tall, light, 1);
          return pictureOf(sprite, size, size.width * (people ? freePlace(people, index) : 0.8), size.height * 0.68);
        };
        return { draw };
      }
      const flies = thing.lives === 'air' || thing.lives === 'sky';
      const draw: Layer['draw'] = async (size, people) => {
        const free = people ? freePlace(people, index) : index % 2 ? 0.2 : 0.8;
        // Near the edge more of it is seen beside the people.
        const across = flies ? free : 0.5 + (free - 0.5) * 1.2;
        const open = people ? openTo(people, across) : [0.985];
        const [highest, lowest] = [Math.min(...open), Math.max(...open)];
        // Above the heads of a group it is far away, or it would stand on one.
        const isAbove = !flies && people && people.faces.length > 1 && highest > 0.4;
        const largest = Math.min(0.4, thing.tall * 1.3, (0.4 * size.width * high) / wide / size.height);
        const tall = isAbove ? largest * 0.55 : largest;
        const sprite = await drawLit(drawing, thing.box, tall * size.height, light, size.width / 900);
        const behindThem = isAbove ? highest - 0.03 : clamp(lowest + tall * 0.12, 0.45, 0.8);
        const ground = people ? behindThem : lowest;
        const picture = pictureOf(sprite, size, size.width * across, size.height * (flies ? 0.05 + tall : ground));
        return people && hidden(picture, people) > 0.6 ? new Picture(size.width, size.height) : picture;
      };
      return { draw };
    });
  return { behind };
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
