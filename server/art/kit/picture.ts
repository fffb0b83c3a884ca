import sharp, { type Sharp } from 'sharp';
import { byteOf, type Color, clamp, linearOfByte } from './color.ts';

export interface Size {
  width: number;
  height: number;
}

/** Pixels in linear light, four numbers each, the color already multiplied by its coverage. */
export class Picture {
  readonly data: Float32Array;

  constructor(
    readonly width: number,
    readonly height: number,
    data?: Float32Array,
  ) {
    this.data = data ?? new Float32Array(width * height * 4);
  }

  /** A full picture from a function of place: x across, y down, both in pixels. */
  static paint({ width, height }: Size, at: (x: number, y: number) => Color): Picture {
    const picture = new Picture(width, height);
    for (let y = 0, to = 0; y < height; y++) {
      for (let x = 0; x < width; x++, to += 4) {
        const found = at(x, y);
        picture.data[to] = found[0];
        picture.data[to + 1] = found[1];
        picture.data[to + 2] = found[2];
        picture.data[to + 3] = 1;
      }
    }
    return picture;
  }

  static async fromFile(input: Buffer | string, size?: Size): Promise<Picture> {
    let image = sharp(input);
    if (size) image = image.resize(size.width, size.height, { fit: 'cover' });
    const { data, info } = await image.ensureAlpha().raw().toBuffer({ resolveWithObject: true });
    const picture = new Picture(info.width, info.height);
    for (let at = 0; at < data.length; at += 4) {
      const cover = (data[at + 3] ?? 0) / 255;
      for (let part = 0; part < 3; part++) {
        picture.data[at + part] = (linearOfByte[data[at + part] ?? 0] ?? 0) * cover;
      }
      picture.data[at + 3] = cover;
    }
    return picture;
  }

  /** Draws the inside of an SVG element whose units are those of `viewBox`. */
  static fromSvg(content: string, size: Size, viewBox = `0 0 ${size.width} ${size.height}`): Promise<Picture> {
    const { width, height } = size;
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${viewBox}" preserveAspectRatio="none">${content}</svg>`;
    return Picture.fromFile(Buffer.from(svg));
  }

  copy(): Picture {
    return new Picture(this.width, this.height, this.data.slice());
  }

  /** How much each pixel is covered. */
  coverage(): Float32Array {
    return new Float32Array(this.width * this.height).map((_, at) => this.data[at * 4 + 3] ?? 0);
  }

  /** Lays another picture of the same size over this one. */
  over(top: Picture, opacity = 1): this {
    const [to, from] = [this.data, top.data];
    for (let at = 0; at < to.length; at += 4) {
      const rest = 1 - (from[at + 3] as number) * opacity;
      for (let part = at; part < at + 4; part++) {
        to[part] = (to[part] as number) * rest + (from[part] as number) * opacity;
      }
    }
    return this;
  }

  /** Adds another picture's light to this one. */
  add(light: Picture, strength = 1): this {
    const [to, from] = [this.data, light.data];
    for (let at = 0; at < to.length; at++)
      if ((at & 3) !== 3) to[at] = (to[at] as number) + (from[at] as number) * strength;
    return this;
  }

  /** Changes every pixel; the function gets its color, place and coverage. */
  map(change: (color: Color, x: number, y: number, cover: number) => Color): this {
    const { data, width } = this;
    for (let at = 0, pixel = 0; at < data.length; at += 4, pixel++) {
      const cover = data[at + 3] as number;
      const old: Color = [data[at] as number, data[at + 1] as number, data[at + 2] as number];
      const changed = change(old, pixel % width, Math.floor(pixel / width), cover);
      data[at] = changed[0];
      data[at + 1] = changed[1];
      data[at + 2] = changed[2];
    }
    return this;
  }

  /** Keeps only what a mask covers. */
  mask(cover: Float32Array): this {
    for (let at = 0; at < this.data.length; at++)
      this.data[at] = (this.data[at] as number) * (cover[at >> 2] as number);
    return this;
  }

  /** The pixels as bytes for a screen, color and coverage apart. */
  bytes(): Buffer {
    const out = Buffer.alloc(this.data.length);
    for (let at = 0; at < out.length; at += 4) {
      const cover = clamp(this.data[at + 3] as number);
      if (cover === 0) continue;
      for (let part = 0; part < 3; part++) {
        out[at + part] = byteOf((this.data[at + part] as number) / cover);
      }
      out[at + 3] = Math.round(cover * 255);
    }
    return out;
  }

  toSharp(): Sharp {
    return sharp(this.bytes(), { raw: { width: this.width, height: this.height, channels: 4 } });
  }
}
