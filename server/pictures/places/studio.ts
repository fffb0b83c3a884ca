import { type Color, clamp, color, linearOfByte, mix } from '../../art/kit/color.ts';
import { beforeFilm, onFilm } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import type { Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import type { People } from './frame.ts';
import type { Scene } from './set-before.ts';
import { inView, viewed } from './views.ts';

/** A pale canvas in soft light. */
const canvas = inView('studio-3');
/** How bright it is where its lamp shines. */
const brightest = 0.78;

// Edges that shine before plain paper look cut out.
const { rim: _, ...light } = canvas.light;

/** How dark the paper gets right behind somebody. */
const deepest = 0.2;

/** The soft shadow of people on the paper behind them, by which white clothes end somewhere before white. */
async function shadowOnPaper({ width, height }: Size, people?: People): Promise<Picture> {
  const picture = new Picture(width, height);
  if (!people) return picture;
  const step = 4;
  const [w, h] = [Math.ceil(width / step), Math.ceil(height / step)];
  const small = Float32Array.from({ length: w * h }, (_, at) => {
    const [x, y] = [(at % w) * step, Math.floor(at / w) * step];
    return people.mask[Math.min(height - 1, y) * width + Math.min(width - 1, x)] as number;
  });
  const far = Math.max(w, h);
  const [close, wide] = [soften(small, w, h, far / 60), soften(small, w, h, far / 14)];
  for (let y = 0, at = 0; y < height; y++)
    for (let x = 0; x < width; x++, at++) {
      const from = Math.floor(y / step) * w + Math.floor(x / step);
      picture.data[at * 4 + 3] = deepest * (0.5 * (close[from] as number) + 0.8 * (wide[from] as number));
    }
  return picture;
}

/** What is drawn on paper; the name stands for it. */
export interface Print {
  name: string;
  draw: (size: Size) => Promise<Photo>;
}

/** A photographer's studio with paper of any colour, or with a print on it. */
export function studioIn(hex: string, print?: Print): Scene {
  const paper = color(hex);
  // White is to be white up to the corners.
  const falloff = 1.5 - 1.6 * Math.min(...paper);
  return {
    name: `paper-of-${hex}${print?.name ?? ''}`,
    soft: print && 0.005,
    paint: async (size) => {
      const drawn = await print?.draw(size);
      return (await viewed(canvas, size, false)).map(([, green], x, y) => {
        const shade = clamp(onFilm(green) / brightest) ** falloff;
        const from = (y * size.width + x) * 3;
        const [red, middle, blue] = paper.map((value, part) =>
          beforeFilm(shade * (drawn ? (linearOfByte[drawn.data[from + part] as number] as number) : value)),
        ) as unknown as Color;
        return [red, middle, blue];
      });
    },
    light: { ...light, around: mix(light.around, paper, 0.1) },
    behind: [{ draw: shadowOnPaper }],
    // Bright paper must not run into dark hair.
    wrap: 0.03,
    finish: { bloom: 0, vignette: 0, grain: 0.006, saturation: 1 },
  };
}
