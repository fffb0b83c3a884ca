import { smooth } from '../../art/kit/color.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { flood, followEdges, lightness } from '../base/planes.ts';

/** The size at which the sky is looked for. */
const longest = 256;
/** How much two neighbours may differ within a sky, in bytes. */
const calm = 7;
/** How often, on average, a line across or down a photo may enter or leave its sky. More is clouds in pieces, or a wall. */
const mostTorn = 6;

/** How torn a mask is. */
function tornness(found: Mask, width: number): number {
  const height = found.length / width;
  let [across, down] = [0, 0];
  for (let at = width; at < found.length; at++) {
    down += Number(found[at] !== found[at - width]);
    across += Number(at % width > 0 && found[at] !== found[at - 1]);
  }
  return across / height + down / width;
}

/** Pale or blue, as a sky is by day; foliage and walls of other colours aren't. */
function isSkyColour(data: Photo['data'], at: number): boolean {
  const [red, green, blue] = [data[at] as number, data[at + 1] as number, data[at + 2] as number];
  const isPale = Math.min(red, green, blue) > 135 && Math.max(red, green, blue) - Math.min(red, green, blue) < 60;
  return blue > red + 12 && blue > green ? blue > 50 : isPale;
}

/** Where a sky that seems to reach down to the lower edge ends in truth: at the horizon of a calm sea or a beach. */
function horizonIn({ data, width, height }: Photo, found: Mask): number {
  const rows = Array.from({ length: height }, (_, y) => {
    const row = Array.from({ length: width }, (_, x) => y * width + x).filter((at) => found[at]);
    return row.reduce((sum, at) => sum + lightness(data, at * 3), 0) / Math.max(1, row.length);
  });
  const steps = rows.map((_, y) => {
    const near = (from: number) => rows.slice(from, from + 3).reduce((sum, light) => sum + light, 0) / 3;
    return y < 5 || y > height * 0.9 ? 0 : Math.abs(near(y + 2) - near(y - 4));
  });
  const most = Math.max(...steps);
  return most > 12 ? steps.indexOf(most) : height;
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
  flood(open, found, width, (at, beside) => {
    const step = Math.abs(lightness(data, at * 3) - lightness(data, beside * 3));
    return step <= calm && isSkyColour(data, beside * 3);
  });
  if (found.subarray(-width).some((value) => value > 0)) found.fill(0, horizonIn(small, found) * width);
  const share = found.reduce((sum, value) => sum + value, 0) / found.length;
  if (share < 0.1 || share > 0.9 || tornness(found, width) > mostTorn) return undefined;
  // A pale wall goes on down to the floor.
  if (found.subarray(-width).includes(1)) return undefined;
  const large = await resizeMask(found, small, photo.width, photo.height);
  return followEdges(photo, large, Math.max(photo.width, photo.height) / 70).map((value) => smooth(0.15, 0.75, value));
}
