import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Photo } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';

/** How rich in red a tooth is at most, as a share of its light: lips and gums are more so. */
const [tooth, gum] = [0.38, 0.52];

/** The lightest or the darkest that lies so far beside each pixel. */
function beside(from: Float32Array, w: number, far: number, sign: number): Float32Array {
  const out = new Float32Array(from.length);
  for (let at = 0; at < from.length; at++) {
    const row = at - (at % w);
    const last = Math.min(row + w - 1, at + far);
    let found = Number.NEGATIVE_INFINITY;
    for (let near = Math.max(row, at - far); near <= last; near++)
      found = Math.max(found, sign * (from[near] as number));
    out[at] = sign * found;
  }
  return out;
}

/**
 * Smiles whose teeth are one light piece. Of the fine shade between them pens, few tones and sharp colours make black gaps. What is dark
 * above, below and at the corners stays: it is the mouth.
 */
export async function withWholeTeeth(photo: Photo, faces: readonly Face[]): Promise<Photo> {
  let data: Photo['data'] | undefined;
  for (const face of faces) {
    const wide = face.right - face.left;
    const far = Math.round(wide / 28);
    const places = rings.mouth.map((at) => face.points[at] as Face['points'][number]);
    const [across, down] = [places.map(([x]) => x), places.map(([, y]) => y)];
    const [left, top] = [Math.max(0, Math.floor(Math.min(...across))), Math.max(0, Math.floor(Math.min(...down)))];
    const w = Math.min(photo.width, Math.ceil(Math.max(...across))) - left;
    const h = Math.min(photo.height, Math.ceil(Math.max(...down))) - top;
    if (far < 1 || w < 8 || h < wide / 30) continue;
    const open = await drawnMask(
      `<polygon transform="translate(${-left} ${-top})" points="${polygon(face, rings.mouth)}"/>`,
      { width: w, height: h },
    );
    const light = new Float32Array(w * h);
    let most = 0;
    for (let y = 0, at = 0; y < h; y++)
      for (let x = 0, from = ((top + y) * photo.width + left) * 3; x < w; x++, at++, from += 3) {
        const own = lightness(photo.data, from);
        const red = ((photo.data[from] as number) - (photo.data[from + 2] as number)) / Math.max(20, own);
        light[at] = own * (open[at] as number) * smooth(gum, tooth, red);
        most = Math.max(most, light[at] as number);
      }
    const teeth = light.map((own) => smooth(0.5, 0.7, own / Math.max(1, most)));
    if (teeth.reduce((sum, share) => sum + share, 0) < 0.15 * w * h) continue;
    // Each row is closed by itself: softened, or there would be fine stripes.
    const closed = soften(beside(beside(light, w, far, 1), w, far, -1), w, h, Math.max(1, far * 0.6));
    const near = soften(teeth, w, h, far * 1.5);
    const colours = [0, 1, 2].map((part) => {
      const own = teeth.map(
        (share, at) =>
          share * (photo.data[((top + Math.floor(at / w)) * photo.width + left + (at % w)) * 3 + part] as number),
      );
      return soften(own, w, h, far * 1.5);
    });
    data ??= photo.data.slice();
    for (let at = 0; at < teeth.length; at++) {
      const to = ((top + Math.floor(at / w)) * photo.width + left + (at % w)) * 3;
      const [wanted, own] = [closed[at] as number, lightness(photo.data, to)];
      const much =
        0.95 * (open[at] as number) * smooth(0.4, 0.58, wanted / most) * smooth(0, 0.06, (wanted - own) / most);
      if (much < 0.02) continue;
      const all = Math.max(0.02, near[at] as number);
      const [red, green, blue] = colours.map((plane) => (plane[at] as number) / all) as [number, number, number];
      const gain = clamp(wanted / Math.max(1, 0.3 * red + 0.59 * green + 0.11 * blue), 0.6, 1.2);
      data[to] = (data[to] as number) * (1 - much) + red * gain * much;
      data[to + 1] = (data[to + 1] as number) * (1 - much) + green * gain * much;
      data[to + 2] = (data[to + 2] as number) * (1 - much) + blue * gain * much;
    }
  }
  return data ? { ...photo, data } : photo;
}
