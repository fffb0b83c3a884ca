import { blur, blurPlane } from './blur.ts';
import { type Color, clamp, mix, smooth } from './color.ts';
import { Picture, type Size } from './picture.ts';
import { seeded } from './random.ts';

/** Out of focus, as behind a portrait: bright points grow into discs. */
export function defocus(picture: Picture, radius: number): Picture {
  const { width, height } = picture;
  if (radius < 1) return picture;
  const out = new Picture(width, height);
  const offsets: [number, number][] = [];
  const turns = 5;
  for (let ring = 0; ring <= turns; ring++) {
    for (let k = 0; k < Math.max(1, ring * 6); k++) {
      const angle = (k / Math.max(1, ring * 6)) * 2 * Math.PI + ring * 0.4;
      offsets.push([Math.cos(angle) * radius * (ring / turns), Math.sin(angle) * radius * (ring / turns)]);
    }
  }
  const { data } = blur(picture, radius / turns);
  const share = 1 / offsets.length;
  for (const [dx, dy] of offsets) {
    for (let y = 0, to = 0; y < height; y++) {
      const row = clamp(Math.round(y + dy), 0, height - 1) * width;
      for (let x = 0; x < width; x++, to += 4) {
        const from = (row + clamp(Math.round(x + dx), 0, width - 1)) * 4;
        for (let part = 0; part < 4; part++) {
          out.data[to + part] = (out.data[to + part] as number) + (data[from + part] as number) * share;
        }
      }
    }
  }
  return out;
}

/** Small lights out of focus. */
export function lights(
  size: Size,
  seed: number,
  count: number,
  colors: readonly Color[],
  radius: number,
  band: readonly [number, number] = [0, 1],
): Picture {
  const random = seeded(seed);
  const { width, height } = size;
  const picture = new Picture(width, height);
  for (let light = 0; light < count; light++) {
    const [cx, cy] = [random() * width, (band[0] + random() * (band[1] - band[0])) * height];
    const r = radius * width * (0.35 + 0.65 * random());
    const tint = colors[Math.floor(random() * colors.length)] as Color;
    const bright = 0.15 + 0.6 * random() ** 2;
    for (let y = Math.max(0, Math.floor(cy - r)); y < Math.min(height, cy + r); y++) {
      for (let x = Math.max(0, Math.floor(cx - r)); x < Math.min(width, cx + r); x++) {
        const far = Math.hypot(x - cx, y - cy) / r;
        if (far >= 1) continue;
        const strength = bright * smooth(1, 0.9, far) * (0.65 + 0.35 * far ** 3);
        const at = (y * width + x) * 4;
        for (let part = 0; part < 3; part++)
          picture.data[at + part] = (picture.data[at + part] as number) + (tint[part] as number) * strength;
      }
    }
  }
  return picture;
}

/** A person's edge takes on some of the light behind it, over `reach` pixels at most, which sets them into the scene. */
export function embed(background: Picture, figure: Picture, wrap = 0.35, reach = Infinity): Picture {
  if (wrap <= 0) return background.over(figure);
  const { width, height } = background;
  const glow = blur(background, width * 0.03);
  const inside = blurPlane(figure.coverage(), width, height, Math.min(width * 0.012, reach));
  const lit = figure.copy();
  for (let at = 0; at < lit.data.length; at += 4) {
    const cover = figure.data[at + 3] as number;
    if (cover === 0) continue;
    const edge = wrap * smooth(1, 0.4, inside[at >> 2] as number) * cover;
    for (let part = 0; part < 3; part++)
      lit.data[at + part] = (lit.data[at + part] as number) + (glow.data[at + part] as number) * edge;
  }
  return background.over(lit);
}

export const lightness = (at: Color) => at[0] * 0.3 + at[1] * 0.59 + at[2] * 0.11;

/** The color at a place between pixels. */
export function colorAt(picture: Picture, x: number, y: number): Color {
  const { width, height, data } = picture;
  const [cx, cy] = [clamp(x, 0, width - 1.001), clamp(y, 0, height - 1.001)];
  const [left, top] = [Math.floor(cx), Math.floor(cy)];
  const read = (column: number, row: number): Color => {
    const at = (Math.min(row, height - 1) * width + Math.min(column, width - 1)) * 4;
    return [data[at] as number, data[at + 1] as number, data[at + 2] as number];
  };
  const upper = mix(read(left, top), read(left + 1, top), cx - left);
  return mix(upper, mix(read(left, top + 1), read(left + 1, top + 1), cx - left), cy - top);
}
