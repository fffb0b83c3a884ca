import { smooth } from '../../art/kit/color.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { followEdges, lightness } from '../base/planes.ts';

/** The size at which the sky is looked for. */
const longest = 256;
/** How much two neighbours may differ within a sky, in bytes. */
const calm = 7;

/** Pale or blue, as a sky is by day; foliage and walls of other colours aren't. */
function isSkyColour(data: Photo['data'], at: number): boolean {
  const [red, green, blue] = [data[at] as number, data[at + 1] as number, data[at + 2] as number];
  const isPale = Math.min(red, green, blue) > 135 && Math.max(red, green, blue) - Math.min(red, green, blue) < 60;
  return blue > red + 12 && blue > green ? blue > 50 : isPale;
}

/** The sky of a photo taken outside, or nothing. It is what spreads calmly from the upper edge. */
export async function skyOf(photo: Photo): Promise<Mask | undefined> {
  const scale = Math.min(1, longest / Math.max(photo.width, photo.height));
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  const { data, width, height } = small;
  const found = new Float32Array(width * height);
  const open = Array.from({ length: width }, (_, x) => x).filter((x) => isSkyColour(data, x * 3));
  if (open.length < width * 0.4) return undefined;
  for (const at of open) found[at] = 1;
  for (let next = 0; next < open.length; next++) {
    const at = open[next] as number;
    const x = at % width;
    for (const beside of [x > 0 ? at - 1 : at, x < width - 1 ? at + 1 : at, at - width, at + width]) {
      if (beside < 0 || beside >= found.length || found[beside]) continue;
      const step = Math.abs(lightness(data, at * 3) - lightness(data, beside * 3));
      if (step > calm || !isSkyColour(data, beside * 3)) continue;
      found[beside] = 1;
      open.push(beside);
    }
  }
  const share = open.length / found.length;
  if (share < 0.1 || share > 0.9) return undefined;
  const large = await resizeMask(found, small, photo.width, photo.height);
  return followEdges(photo, large, Math.max(photo.width, photo.height) / 70).map((value) => smooth(0.15, 0.75, value));
}
