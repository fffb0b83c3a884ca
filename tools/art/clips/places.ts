/*
 * Turns moving backdrops into silent-mood films of four seconds, preparing each scene once per
 * size and passing each drawn second through finish with that place's own light.
 */
import { finish } from '../../../server/art/kit/finish.ts';
import type { Picture, Size } from '../../../server/art/kit/picture.ts';
import type { Film } from './film.ts';
import { starryLake, sunlitWater } from './templates.ts';

/**
 * The still of 0 counts as given, because film.ts falls back with ??, so a silent clip begins at
 * second 0 and not at 1.6.
 */
const place = (
  scene: (size: Size) => Promise<(second: number) => Picture | Promise<Picture>>,
  light: Parameters<typeof finish>[1],
): Film => ({
  seconds: 4,
  still: 0,
  mood: { chord: [], air: 0 },
  scene: async (size) => {
    const draw = await scene(size);
    return async (second) => finish(await draw(second), { grain: 0, ...light });
  },
});

/** Places that move, without anybody, for the templates that take people there. */
export const placeFilms: Record<string, Film> = {
  'tidal-light': place(async (size) => (second) => sunlitWater(size, second), {
    bloom: 0.5,
    exposure: 1.15,
    saturation: 1.1,
  }),
  starfall: place(starryLake, { bloom: 0.5, exposure: 1.2 }),
};
