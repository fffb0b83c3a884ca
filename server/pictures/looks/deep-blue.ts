import { blur } from '../../art/kit/blur.ts';
import { type Color, mix, scale, smooth } from '../../art/kit/color.ts';
import { Picture } from '../../art/kit/picture.ts';
import { seeded } from '../../art/kit/random.ts';
import { caustic } from '../../art/scenes/deep.ts';
import { toArt } from '../base/photo.ts';
import { afar } from '../places/afar.ts';
import { hardlyOn } from '../places/beside.ts';
import type { People } from '../places/frame.ts';
import { awayTo } from '../places/in-place.ts';
import type { Layer, Scene } from '../places/set-before.ts';

/** Where the lowest face ends, and how tall the largest is. Pets have none, and may fill the picture with theirs. */
function measure({ faces, photo: { height } }: People) {
  const tall = Math.max(...faces.map(({ top, bottom }) => bottom - top), height / 10);
  return { chin: faces.length ? Math.max(...faces.map(({ bottom }) => bottom)) : height * 0.9, tall };
}

/** Waves throw a net of light on shoulders and clothes. On faces it would lie like scars. */
const ripples = (seed: number): Layer => ({
  isLight: true,
  async draw(size, people) {
    if (!people) return new Picture(size.width, size.height);
    const { chin, tall } = measure(people);
    const fine = 95 / tall;
    const net = toArt(people.photo).map((own, x, y) => {
      const bright = caustic(x * fine, y * fine * 1.3, seed) * smooth(chin + 5 * tall, chin, y);
      return scale([own[0] * 0.8, own[1], own[2]], 0.28 * bright);
    });
    return blur(net, tall * 0.045).mask(people.mask);
  },
});

const blue: Color = [0.02, 0.2, 0.4];

/** Water lies before people too, more of it farther down, and takes the red out of clothes. Faces stay clear. */
const veil: Layer = {
  isEverywhere: true,
  async draw({ width, height }, people) {
    if (!people) return new Picture(width, height);
    const { chin, tall } = measure(people);
    const cover = people.mask.map(
      (own, at) => own * 0.4 * smooth(chin + 0.3 * tall, chin + 3 * tall, Math.floor(at / width)),
    );
    const seen = toArt(people.photo).map(([red, green, blue]) => [
      0.35 * red,
      0.1 * red + 0.9 * green,
      0.2 * red + blue,
    ]);
    return seen.map((own) => mix(own, blue, 0.45)).mask(cover);
  },
};

/** Bubbles rise beside people, and dust floats in the water. */
const bubbles = (seed: number): Layer => ({
  async draw(size, people) {
    const random = seeded(seed);
    const column = seed % 2 ? 85 : 555;
    const drawn = Array.from({ length: 34 }, (_, bubble) => {
      const high = random();
      const x = column + Math.sin(high * 9 + seed) * 16 + (random() - 0.5) * (30 + 60 * high);
      const r = 0.8 + 3.2 * random() ** 3 * (0.5 + high);
      return bubble % 3
        ? `<ellipse cx="${x}" cy="${900 - high * 880}" rx="${r * 1.15}" ry="${r}" fill="url(#air)"/>`
        : `<circle cx="${random() * 640}" cy="${random() * 960}" r="${0.7 + 1.3 * random()}" fill="#cfeeff" fill-opacity=".35"/>`;
    });
    const air =
      '<radialGradient id="air" cy=".56"><stop offset=".5" stop-color="#8fd6f5" stop-opacity=".12"/><stop offset=".85" stop-color="#d8f6ff" stop-opacity=".35"/><stop offset="1" stop-color="#fff" stop-opacity=".6"/></radialGradient>';
    return hardlyOn(
      people,
      blur(await Picture.fromSvg(air + drawn.join(''), size, '0 0 640 960'), size.width * 0.0016),
    );
  },
});

export const deepBlue = awayTo((turn): Scene => {
  const seed = turn.turn + 4 * turn.round;
  return {
    ...afar({ place: 'underwater', hour: 'day' }, seed),
    // The water takes all red out of daylight: without a diver's lamp people look drowned.
    light: {
      key: [1.1, 1, 0.92],
      from: [0.2, -0.6, 0.7],
      around: [0.36, 0.38, 0.4],
      rim: [0.3, 0.95, 1.3],
      level: 0.95,
    },
    wrap: 0.25,
    behind: [],
    front: [ripples(seed), veil, bubbles(3 + seed)],
  };
});
