import { color, mix, plus, scale, smooth } from '../../../art/kit/color.ts';
import { finish } from '../../../art/kit/finish.ts';
import { Picture } from '../../../art/kit/picture.ts';
import { clouds, noise } from '../../../art/kit/random.ts';
import { cloudBank } from '../../../art/scenes/cumulus.ts';
import { moon } from '../../../art/scenes/places.ts';
import { makeSky } from '../../../art/scenes/sky.ts';
import { type Place, skyOf } from '../setting.ts';

const starlight = { key: '#fff6e8', around: '#3c4460', rim: '#8ab8ff', isDark: true };

/** Banks of heaped clouds below the horizon, from far to near. */
const banks = [
  [-0.1, 0.1],
  [-0.03, 0.16],
  [0.1, 0.24],
  [0.28, 0.34],
] as const;

/** A planet with bands and a ring, far away. */
const planet = { across: -0.12, up: 0.3, size: 0.1 };
const [cream, rust, ringDust] = [color('#f2c48a'), color('#b86a5a'), color('#f2d8b0', 0.8)];
const [violet, azure] = [color('#7a3ad0'), color('#2a8ad8')];
const bands = (x: number, y: number) => {
  const far = Math.hypot(x, y);
  const z = Math.sqrt(Math.max(0, 1 - far * far));
  const lit = smooth(-0.2, 0.9, 0.6 * x + 0.4 * y + 0.6 * z);
  const tone = mix(cream, rust, clouds(x * 0.6, y * 5, 4, 4));
  return scale(tone, lit * 1.2 + 0.02);
};

export const skyPlaces = {
  clouds: {
    horizon: 0.62,
    stand: 0.1,
    pace: 0.12,
    paint: (size, mood) => {
      const sky = skyOf({ ...mood, weather: 'clear' });
      const { lit, shade, strength } = mood.light.clouds;
      const picture = Picture.paint(size, (x, y) =>
        sky((x - size.width / 2) / size.height, Math.max(0, 0.62 - y / size.height)),
      );
      for (const [index, [top, heap]] of banks.entries()) {
        const deep = index / banks.length;
        picture.over(
          cloudBank(size, {
            seed: 10 + index,
            top: 0.62 + top,
            heap: (heap * size.height) / size.width / 1.5,
            lit: scale(mix(color(lit), [1, 1, 1], deep * 0.3), strength * 1.05),
            shade: scale(color(shade), strength * (0.85 - 0.3 * deep)),
            sun: [Math.sign(mood.light.sun.across) * 0.55, -0.55, 0.35],
          }),
        );
      }
      return finish(picture, { grain: 0.008 });
    },
  },
  moon: {
    horizon: 0.62,
    stand: 0.2,
    drifts: 'dust',
    light: starlight,
    paint: (size) => finish(moon(size, { horizon: 0.62, sun: { across: 0.12, up: 0.36 } }), { grain: 0.008 }),
  },
  space: {
    horizon: 0.5,
    stand: 0.22,
    is: 'weightless',
    drifts: 'dust',
    light: starlight,
    paint: (size) => {
      const stars = makeSky({ colors: [[0, color('#05060f', 0.4)]], stars: 1 });
      const picture = Picture.paint(size, (px, py) => {
        const [across, up] = [(px - size.width / 2) / size.height, 0.5 - py / size.height];
        const [x, y] = [(across - planet.across) / planet.size, (up - planet.up) / planet.size];
        const [ringX, ringY] = [x * 0.94 + y * 0.34, (y * 0.94 - x * 0.34) * 3.4];
        const ring = Math.hypot(ringX, ringY);
        const isBefore = ringY < 0 || Math.hypot(x, y) > 1;
        const dust = isBefore
          ? smooth(1.35, 1.42, ring) * smooth(2.15, 2.05, ring) * (0.5 + 0.5 * noise(ring * 26, 1))
          : 0;
        // A band of mist and stars runs across the picture.
        const band = Math.exp(-(((up + across * 0.7 + 0.06 * clouds(across * 4, up * 4, 3, 3)) / 0.17) ** 2));
        const mist = band * clouds(across * 5 + 3, up * 5, 8, 5) ** 2 * 1.5;
        const tint = mix(violet, azure, clouds(across * 3, up * 3, 12, 3));
        const sky = plus(stars(across, up + 0.6), scale(tint, mist));
        const body = Math.hypot(x, y) < 1 ? bands(x, y) : sky;
        return mix(body, ringDust, dust * 0.75);
      });
      return finish(picture, { grain: 0.008, bloom: 0.5 });
    },
  },
} satisfies Record<string, Place>;
