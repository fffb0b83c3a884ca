import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { type ReliefLight, relief } from '../../../server/art/kit/relief.ts';

const light: ReliefLight = { key: [1.08, 1.02, 0.94], from: [-0.5, -0.6, 0.6], ambient: [0.74, 0.7, 0.76] };

/** A lump of its own, or something flat that is printed on those below it. */
export type Layer = string | { flat: string };

/** Things of clay, as layers from the back; units are those of the view. */
export async function clay(layers: readonly Layer[], size: Size, viewBox = '0 0 320 320'): Promise<Picture> {
  const picture = new Picture(size.width, size.height);
  for (const layer of layers) {
    picture.over(
      typeof layer === 'string'
        ? await relief(layer, size, light, { viewBox, depth: 1.4, grain: 0.04 })
        : await Picture.fromSvg(layer.flat, size, viewBox),
    );
  }
  return finish(picture, { bloom: 0, vignette: 0, grain: 0, saturation: 1.12, exposure: 1.25 });
}
