import sharp from 'sharp';
import type { Light } from './light.ts';

/** A drawn thing; several frames show its movement. Colors are already multiplied by their coverage. */
export interface Sprite {
  width: number;
  height: number;
  frames: Int32Array[];
  /** For each frame and row the first and the last pixel that holds anything. */
  edges: Int16Array[];
}

/** Adds the light from all around to that of the lamp; half is as bright as the color itself. */
const ambient = (hex: string) =>
  ['R', 'G', 'B']
    .map((part, at) => {
      const value = Number.parseInt(hex.slice(1 + at * 2, 3 + at * 2), 16) / 255;
      return `<feFunc${part} type="linear" slope=".41" intercept="${(value * 0.58).toFixed(3)}"/>`;
    })
    .join('');

/**
 * Blows a part up as if it were made of soft clay and gives the light on it; the radius says how round it becomes. An SVG
 * measures a part without the width of its lines, so lines need a margin.
 */
const clay = (id: string, radius: number, margin: number, { key, around, rim }: Light, steep = 1) => `
<filter id="${id}" x="-${margin}%" y="-${margin}%" width="${100 + 2 * margin}%" height="${100 + 2 * margin}%" color-interpolation-filters="sRGB">
  <feGaussianBlur in="SourceAlpha" stdDeviation="${radius}" result="height"/>
  <feDiffuseLighting in="height" surfaceScale="${radius * 1.55 * steep}" diffuseConstant="1.04" lighting-color="${key}"><feDistantLight azimuth="235" elevation="50"/></feDiffuseLighting>
  <feGaussianBlur stdDeviation="${Math.max(1.8, radius * 0.34)}"/>
  <feComponentTransfer result="light">${ambient(around)}</feComponentTransfer>
  <feSpecularLighting in="height" surfaceScale="${radius * 1.4 * steep}" specularConstant=".4" specularExponent="9" lighting-color="${rim}"><feDistantLight azimuth="-40" elevation="16"/></feSpecularLighting>
  <feComposite in2="light" operator="arithmetic" k2=".5" k3="1"/>
  <feComposite in2="SourceAlpha" operator="in"/>
</filter>`;

/** The first and the last pixel of each row that holds anything. */
function edgesOf(pixels: Int32Array, width: number, height: number): Int16Array {
  const edges = new Int16Array(height * 2);
  for (let row = 0; row < height; row++) {
    const start = row * width;
    let [left, right] = [0, width - 1];
    while (left < width && pixels[start + left] === 0) left++;
    while (right >= left && pixels[start + right] === 0) right--;
    edges[row * 2] = left;
    edges[row * 2 + 1] = right;
  }
  return edges;
}

/**
 * What a color becomes in a light, for each value of both. Shadows of soft things are richer in color rather than grey,
 * since light goes through them: what a color has most of, darkens least.
 */
const seenAs = Uint8Array.from({ length: 65536 }, (_, at) => {
  const [value, light] = [at & 255, (at >> 8) / 128];
  return Math.min(255, value * light ** (light < 1 ? 1.3 - (0.65 * value) / 255 : 1));
});

/** Working out light takes long, and it is soft: that is done on fewer pixels than the drawing has. */
const lightShare = 0.45;

type Box = readonly [wide: number, tall: number];

const picture = (inner: string, width: number, height: number, box: Box) =>
  sharp(
    Buffer.from(
      `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${box.join(' ')}" preserveAspectRatio="none">${inner}</svg>`,
    ),
  );

/** Draws an SVG of the given box as a lit picture, so many pixels high. */
export async function drawLit(inner: string, box: Box, pixels: number, light: Light, blur = 0): Promise<Sprite> {
  const height = Math.ceil(pixels);
  const width = Math.ceil((pixels * box[0]) / box[1]);
  const filters =
    clay('thin', 7, 30, light) +
    clay('soft', 16, 6, light) +
    clay('full', 34, 4, light) +
    clay('head', 60, 4, light, 0.2);
  // What isn't lit, such as eyes, shows its own color: there the light is even.
  const white = inner.replaceAll(
    /(fill|stroke|stop-color)="(?:rgb\([^)]*\)|#(?:[\da-f]{6}|[\da-f]{3}(?=")))/gi,
    '$1="#808080',
  );
  const flat = picture(inner.replaceAll(/ filter="url[^"]*"/g, ''), width, height, box).ensureAlpha();
  const small = { width: Math.ceil(width * lightShare), height: Math.ceil(height * lightShare) };
  const lamp = picture(filters + white, small.width, small.height, box).flatten({ background: '#808080' });
  const [bytes, lit] = await Promise.all([
    (blur > 0.3 ? flat.blur(blur) : flat).raw().toBuffer(),
    lamp.removeAlpha().raw().toBuffer(),
  ]);
  // In two steps: asked to enlarge an SVG, sharp would draw it large.
  const lights = await sharp(lit, { raw: { ...small, channels: 3 } })
    .resize(width, height, { fit: 'fill', kernel: 'cubic' })
    .raw()
    .toBuffer();
  for (let at = 0, from = 0; at < bytes.length; at += 4, from += 3) {
    const cover = bytes[at + 3] as number;
    for (let part = 0; cover > 0 && part < 3; part++) {
      const value = seenAs[((lights[from + part] as number) << 8) | (bytes[at + part] as number)] as number;
      bytes[at + part] = (value * cover + 127) / 255;
    }
  }
  const drawn = new Int32Array(Uint8Array.from(bytes).buffer);
  return { width, height, frames: [drawn], edges: [edgesOf(drawn, width, height)] };
}

/** Joins the phases of a movement. */
export const joined = (phases: readonly Sprite[]): Sprite => ({
  ...(phases[0] as Sprite),
  frames: phases.flatMap(({ frames }) => frames),
  edges: phases.flatMap(({ edges }) => edges),
});
