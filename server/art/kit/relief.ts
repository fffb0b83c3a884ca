import { blurPlane } from './blur.ts';
import { type Color, clamp, mix, plus, scale, smooth, times } from './color.ts';
import { Picture, type Size } from './picture.ts';
import { noise } from './random.ts';
import { inflate } from './volume.ts';

export interface ReliefLight {
  key: Color;
  from: readonly [x: number, y: number, z: number];
  ambient: Color;
  rim?: Color;
}

/** A flat drawing blown up to a solid thing, lit from one side. */
export async function relief(
  svg: string,
  size: Size,
  light: ReliefLight,
  { depth = 1.2, viewBox, grain = 0.1 }: { depth?: number; viewBox?: string; grain?: number } = {},
): Promise<Picture> {
  const flat = await Picture.fromSvg(svg, size, viewBox);
  const { width, height } = size;
  const cover = flat.coverage();
  const surface = inflate(cover, width, height, depth);
  const inside = light.rim && blurPlane(cover, width, height, width * 0.006);
  const [lx, ly, lz] = light.from;
  return flat.map((at, x, y, covered) => {
    if (covered === 0) return at;
    const pixel = y * width + x;
    const facing =
      (surface.x[pixel] as number) * lx + (surface.y[pixel] as number) * ly + (surface.z[pixel] as number) * lz;
    const lit = smooth(-0.15, 0.95, facing) * (1 - grain / 2 + grain * noise(x / 3, y / 3, 2));
    const found = times(at, plus(scale(light.key, lit), light.ambient));
    if (!light.rim || !inside) return found;
    const edge = clamp(2.2 - 2.2 * (inside[pixel] as number)) * smooth(-0.1, 0.5, facing - 0.3 * lz);
    return plus(found, scale(mix([0.4, 0.4, 0.4], light.rim, 0.9), edge * covered));
  });
}
