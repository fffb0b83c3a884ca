import { join } from 'node:path';
import sharp from 'sharp';
import { smooth } from '../../art/kit/color.ts';
import { Picture } from '../../art/kit/picture.ts';
import { soften } from '../base/planes.ts';
import { lifted, type People } from './frame.ts';
import { flashOf, tinted } from './light.ts';
import type { Layer, Scene } from './set-before.ts';

const top = join(import.meta.dirname, 'views/table-top.webp');

/** How much of a picture a table takes, and less than that is none, in heights of the picture. */
const [most, least] = [0.13, 0.05];
/** How far it hides where people end. */
const over = 0.025;

/** A table of planks in a place's light. The sky shines on it, but for where people sit. */
const table = (tall: number, { light, isFlashed }: Scene): Layer => ({
  isEverywhere: true,
  draw: async ({ width, height }, people) => {
    const { width: side = 0 } = await sharp(top).metadata();
    const planks = sharp(top).extract({ left: 0, top: 0, width: side, height: Math.round((side * tall) / width) });
    const data = await planks.resize(width, tall, { fit: 'fill', kernel: 'cubic' }).raw().toBuffer();
    const wood = tinted({ data: new Uint8ClampedArray(data), width, height: tall }, isFlashed ? flashOf(light) : light);
    const edge = height - tall;
    const near = people && soften(people.mask, width, height, height / 25);
    const picture = new Picture(width, height);
    for (let y = 0, from = 0; y < tall; y++) {
      const fading = smooth(1.1, 0, y / tall);
      for (let x = 0; x < width; x++, from += 4) {
        const hidden = near?.[Math.max(0, edge - 1 - y) * width + x] ?? 0;
        const [shade, shine] = [1 - 0.5 * fading * hidden, 0.07 * fading * (1 - hidden)];
        const to = ((edge + y) * width + x) * 4;
        for (let part = 0; part < 3; part++)
          picture.data[to + part] = (wood.data[from + part] as number) * shade + (light.around[part] as number) * shine;
        picture.data[to + 3] = 1;
      }
    }
    return picture;
  },
});

/** People in a scene. Those whose own table stayed behind get one there, if there is room above their heads. */
export function seated(people: People, scene: Scene): [People, Scene] {
  const { photo, mask, faces, isAtTable } = people;
  const { width, height } = photo;
  const crown = Math.floor(mask.findIndex((cover) => cover > 0.5) / width);
  const room = Math.round(Math.min(most * height, crown - 0.04 * height));
  if (!isAtTable || room < least * height || !faces.length) return [people, scene];
  const tall = room + Math.round(over * height);
  return [lifted(people, room), { ...scene, front: [table(tall, scene), ...(scene.front ?? [])] }];
}
