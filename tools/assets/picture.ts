import sharp, { type Sharp } from 'sharp';

/** A file of `assets/` and how it is made. */
export interface AssetFile {
  /** Path below `assets/`; its ending decides the format. */
  path: string;
  make(): Promise<Buffer | string>;
}

interface Drawing {
  /** What is drawn, without the outer `<svg>`. */
  body: string;
  /** `x y width height` of the drawing's own units. */
  viewBox: string;
  /** Pixels of the finished picture. */
  width: number;
  height: number;
}

export function svgPage({ body, viewBox, width, height }: Drawing): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${viewBox}">${body}</svg>`;
}

/** Draws an SVG and packs it as small as its format allows without showing it. */
export function picture(path: string, drawing: Drawing, quality = 88): AssetFile {
  return { path, make: () => encode(path, sharp(Buffer.from(svgPage(drawing))), quality) };
}

export function encode(path: string, image: Sharp, quality: number): Promise<Buffer> {
  if (path.endsWith('.webp'))
    return image.webp({ quality, alphaQuality: 95, effort: 6, smartSubsample: true }).toBuffer();
  if (path.endsWith('.jpg')) return image.jpeg({ quality, mozjpeg: true }).toBuffer();
  return image.png({ palette: true, quality: 100, effort: 10 }).toBuffer();
}
