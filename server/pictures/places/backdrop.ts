import sharp from 'sharp';
import { defocus } from '../../art/kit/effects.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { kept } from '../kept.ts';
import type { People } from './frame.ts';
import { type Viewed, viewed } from './views.ts';

/** What lies behind people is soft, so it is painted in this size. */
const longest = 640;
/** The brightest light that is kept; the sun has about 8. */
const brightest = 16;

/** Two bytes a colour, finer where it is dark: one would show steps in a night sky. */
function packed({ width, height, data }: Picture): Promise<Buffer> {
  const numbers = new Uint16Array(width * height * 3);
  for (let at = 0; at < width * height; at++)
    for (let part = 0; part < 3; part++)
      numbers[at * 3 + part] = 65535 * Math.sqrt(Math.min(1, Math.max(0, data[at * 4 + part] as number) / brightest));
  return sharp(numbers, { raw: { width, height, channels: 3 } })
    .toColourspace('rgb16')
    .png()
    .toBuffer();
}

async function unpacked(file: Buffer, { width, height }: Size, isMirrored: boolean): Promise<Picture> {
  const image = sharp(file).flop(isMirrored).resize(width, height, { fit: 'fill', kernel: 'cubic' });
  const bytes = await image.toColourspace('rgb16').raw({ depth: 'ushort' }).toBuffer();
  const numbers = new Uint16Array(bytes.buffer, bytes.byteOffset, bytes.length / 2);
  const picture = new Picture(width, height);
  for (let at = 0; at < width * height; at++) {
    for (let part = 0; part < 3; part++)
      picture.data[at * 4 + part] = brightest * ((numbers[at * 3 + part] as number) / 65535) ** 2;
    picture.data[at * 4 + 3] = 1;
  }
  return picture;
}

/** A place that is painted here. */
export interface Painted {
  /** Stands for all that decides how it looks, but its size. */
  name: string;
  paint: (size: Size) => Picture | Promise<Picture>;
  /** How far it is out of focus, in widths. */
  soft?: number;
}

export type Backdrop = Painted | Viewed;

/** Of a place only what lies above its horizon: the sky of a photo may reach far down. */
export function skyward<Place extends Backdrop>(place: Place): Place {
  if ('view' in place) return { ...place, isSky: true };
  const { name, paint } = place;
  const sky = async ({ width, height }: Size) => {
    const whole = await paint({ width, height: height * 2 });
    return new Picture(width, height, whole.data.slice(0, width * height * 4));
  };
  return { ...place, name: `${name}-sky`, paint: sky };
}

/** A place in any size. Painting takes seconds, so it is kept. */
export async function backdrop(place: Backdrop, size: Size, isMirrored = false, people?: People): Promise<Picture> {
  if ('view' in place) return viewed(place, size, isMirrored, people);
  const { name, paint, soft = 0.006 } = place;
  const scale = Math.min(1, longest / Math.max(size.width, size.height));
  const small = { width: Math.round(size.width * scale), height: Math.round(size.height * scale) };
  const file = await kept(`place-${name}-${small.width}x${small.height}`, async () =>
    packed(defocus(await paint(small), soft * small.width)),
  );
  return unpacked(Buffer.from(file), size, isMirrored);
}
