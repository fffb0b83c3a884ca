import { clamp, color, mix } from '../../art/kit/color.ts';
import { beforeFilm, onFilm } from '../../art/kit/finish.ts';
import type { Scene } from './set-before.ts';
import { inView, viewed } from './views.ts';

/** A pale canvas in soft light. */
const canvas = inView('studio-3');
/** How bright it is where its lamp shines. */
const brightest = 0.78;

// Edges that shine before plain paper look cut out.
const { rim: _, ...light } = canvas.light;

/** A photographer's studio with a plain backdrop of any colour. */
export function studioIn(hex: string): Scene {
  const paper = color(hex);
  // White is to be white up to the corners.
  const falloff = 1.5 - 1.2 * Math.min(...paper);
  return {
    name: `studio-of-${hex}`,
    paint: async (size) =>
      (await viewed(canvas, size, false)).map(([, green]) => {
        const shade = clamp(onFilm(green) / brightest) ** falloff;
        return [beforeFilm(paper[0] * shade), beforeFilm(paper[1] * shade), beforeFilm(paper[2] * shade)];
      }),
    light: { ...light, around: mix(light.around, paper, 0.1) },
    finish: { bloom: 0, vignette: 0, grain: 0.006, saturation: 1 },
  };
}
