/*
 * Paints a terraced hillside once, on a picture 12% taller than asked, and then makes each frame
 * by moving a window over it. The offset called up drives a frame: the land, the walker and the
 * band of fog all follow it, so they shift together while the view moves. The walker is laid over
 * the land first and the fog is mixed in after, so the fog veils the walker too.
 */
import { color, mix, smooth } from '../../../server/art/kit/color.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import type { Size } from '../../../server/art/kit/picture.ts';
import { clouds, noise } from '../../../server/art/kit/random.ts';
import { relief } from '../../../server/art/kit/relief.ts';
import { paintLand } from '../../../server/art/scenes/land.ts';
import { makeSky } from '../../../server/art/scenes/sky.ts';
import type { Film } from './film.ts';
import { pan } from './pan.ts';

/** Terraces in the light of the morning. */
function terraces(size: Size, horizon: number) {
  const sky = makeSky({
    colors: [
      [0, color('#f2d9a8', 0.9)],
      [0.2, color('#cfe0cc', 0.85)],
      [0.6, color('#8fb8c0', 0.7)],
    ],
    sun: { across: 0.1, up: 0.2, color: color('#fff0c8', 1.2), size: 0.045, halo: 0.4 },
    clouds: [{ amount: 0.4, lit: color('#fffaf0', 1), shade: color('#c8d4cc', 0.8), seed: 5, streaks: true }],
  });
  const rise = (x: number, z: number) => clouds(x * 0.2 + 4, z * 0.16, 3, 3) * 5 * smooth(1, 9, z) - 1.7 + 0.07 * z;
  return paintLand(size, {
    sky,
    height: (x, z) => {
      const level = rise(x, z) * 6;
      const share = level - Math.floor(level);
      const bush = Math.max(0, Math.sin(share * Math.PI * 2));
      // The first half of a level is flat and carries the bush; from 0.5 to 0.9 the ground climbs
      // to the next one. A rise of 0.55 gives level 3.3 and share 0.3, so the step is 3 / 6 = 0.5
      // and the bush is sin(0.6π) = 0.95.
      const step = (Math.floor(level) + smooth(0.5, 0.9, share)) / 6;
      return step + bush * (0.07 + 0.04 * noise(x * 14, z * 14)) * smooth(0, 3, z + 1);
    },
    // Takes the same noise as the height does, so the taller tufts are also the lighter ones.
    ground: (x, z) => mix(color('#2f6a2c'), color('#9cc24a'), 0.25 + 0.7 * noise(x * 14, z * 14)),
    sun: { color: color('#ffe7a8', 2), from: [0.4, 0.5, 0.55] },
    ambient: [0.16, 0.22, 0.24],
    haze: { color: color('#f2ead0', 1), distance: 24 },
    camera: { y: 0.62, horizon },
  });
}

const walker = (x: number, bob: number) =>
  `<g transform="translate(${x} ${bob})"><path d="M404 650V720" stroke="#5a3a2a" stroke-width="5"/><path d="M352 656C356 610 452 610 456 656C440 646 424 648 404 654C384 648 368 646 352 656Z" fill="#e0342a"/><path d="M392 676C392 664 416 664 416 676L422 730H386Z" fill="#f4ead8"/></g>`;

/** Morning fog lifts, and one red umbrella wanders between the rows. */
export const teaGarden: Film = {
  seconds: 4,
  mood: { chord: [146.8, 185, 220, 293.7], air: 0.05, bells: 2 },
  scene: async (size) => {
    const more = 0.12;
    const tall = { width: size.width + 2, height: Math.round(size.height * (1 + more)) + 2 };
    // In the taller picture the horizon lies at 0.5 / 1.12 = 0.446, which lands at 0.44 of the
    // frame when up is 0.
    const land = terraces(tall, (0.44 + more / 2) / (1 + more));
    return async (second) => {
      // Stays within 0.06 of the height either way, so the offset given to pan keeps between 0 and
      // 0.12 of it, which is the spare height of the land.
      const up = (more * smooth(-3, 5, second) - more / 2) * size.height;
      const picture = pan(land, size, 0, (more / 2) * size.height - up);
      const shift = (up / size.height) * 960;
      picture.over(
        await relief(
          walker(second * 13 - 20, shift + 2 * Math.abs(Math.sin(second * 4.7))),
          size,
          { key: [1.1, 1, 0.8], from: [0.4, -0.7, 0.5], ambient: [0.35, 0.36, 0.36] },
          { viewBox: '0 0 640 960' },
        ),
      );
      const scale = 960 / size.height;
      picture.map((at, x, y) => {
        const [u, v] = [(x * scale) / 210 + second * 0.12, ((y - up) * scale) / 60 + second * 0.1];
        const level = (y - up) / size.height;
        const fog = smooth(0.42, 0.75, clouds(u, v, 8 + second * 0.1, 4)) * smooth(0.85, 0.5, level);
        return mix(at, [1, 0.96, 0.84], fog * smooth(0.36, 0.5, level) * 0.4);
      });
      return finish(picture, { bloom: 0.35, grain: 0.007 });
    };
  },
};
