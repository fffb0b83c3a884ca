import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import type { Film } from './film.ts';
import { blossomTrees, flightSky, nearClouds, nightStreet, snowyForest, starryLake, sunlitWater } from './templates.ts';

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

/** The places of the templates that take people there, without anybody. */
export const placeFilms: Record<string, Film> = {
  'cloud-flight': place(async (size) => (second) => flightSky(size, second), { bloom: 0.5 }),
  'night-drive': place(async (size) => (second) => nightStreet(size, second), { bloom: 0.6, exposure: 1.1 }),
  'tidal-light': place(async (size) => (second) => sunlitWater(size, second), {
    bloom: 0.5,
    exposure: 1.15,
    saturation: 1.1,
  }),
  starfall: place(starryLake, { bloom: 0.5, exposure: 1.2 }),
};

/** Places that stand still, and what passes before people. */
export const placePictures: Record<string, (size: Size) => Promise<Picture>> = {
  'first-snow': async (size) => finish(await snowyForest(size), { bloom: 0.4 }),
  'petal-storm': async (size) => finish(await blossomTrees(size), { bloom: 0.4 }),
  'cloud-flight-near': async (size) => nearClouds(size),
  'night-drive-near': (size) =>
    Picture.fromSvg(
      '<path d="M0 0H960V46C650 20 310 20 0 46Z" fill="#0c0912"/><path d="M0 42C14 300 8 700 0 1200M960 42C946 300 952 700 960 1200" fill="none" stroke="#0c0912" stroke-width="40"/><rect x="400" y="30" width="160" height="44" rx="15" fill="#15101e"/>',
      size,
      '0 0 960 1200',
    ),
};
