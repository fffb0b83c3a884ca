import { type Color, color, scale } from '../../art/kit/color.ts';
import { lights } from '../../art/kit/effects.ts';
import { finish } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { type ReliefLight, relief } from '../../art/kit/relief.ts';
import { drifting } from '../../art/scenes/things.ts';
import { fromArt, resize, toArt } from '../base/photo.ts';
import { mixPhotos } from '../base/tone.ts';
import { backdrop } from '../places/backdrop.ts';
import type { Recipe } from '../recipe.ts';
import { burning } from './candles.ts';
import { closeUp } from './close-up.ts';

const [violet, gold] = [color('#8a5cff'), color('#ffcf7a')];
const lamp: ReliefLight = { key: [1.2, 0.95, 0.7], from: [-0.4, -0.6, 0.7], ambient: [0.3, 0.24, 0.4], rim: gold };

/** Bends a picture a little, as a ball of glass does, and lets it go under in violet towards the rim. */
function inGlass(picture: Picture, size: Size, x0: number, y0: number): Picture {
  const glass = new Picture(size.width, size.height);
  const radius = picture.width / 2;
  for (let y = 0; y < radius * 2; y++)
    for (let x = 0; x < radius * 2; x++) {
      const [u, v] = [(x + 0.5 - radius) / radius, (y + 0.5 - radius) / radius];
      const far = Math.hypot(u, v);
      const cover = Math.min(1, (1 - far) * radius);
      if (cover <= 0) continue;
      const bend = 0.9 + 0.1 * far ** 4;
      const from = 4 * (Math.floor((1 + v * bend) * radius) * picture.width + Math.floor((1 + u * bend) * radius));
      const to = 4 * ((y + y0) * size.width + x + x0);
      const light = 1.12 - 0.85 * far ** 6;
      const rim = 0.12 * far ** 3 + 0.5 * far ** 9;
      for (let part = 0; part < 3; part++)
        glass.data[to + part] =
          ((picture.data[from + part] as number) * light + (violet[part] as number) * rim) * cover;
      glass.data[to + 3] = cover;
    }
  return glass;
}

const tents = ['#3a1a5a', '#5a1a3a', '#1a2f5a', '#1a4a4a'] as const;

/** Folds of cloth that fall from the middle. */
const tent = (turn: number) => ({
  name: `tent-${turn}`,
  paint: (size: Size) =>
    Picture.paint(size, (x, y) => {
      const [u, v] = [x / size.width - 0.5, y / size.height + 0.25];
      const fold = 0.6 + 0.4 * Math.sin((Math.atan2(u, v) * 26) / Math.PI + Math.sin(v * 5));
      return scale(color(tents[turn] as string), fold * (1.5 - v));
    }).add(lights(size, turn + 1, 40, [gold, violet] satisfies Color[], 0.04, [0, 0.5]), 0.7),
  soft: 0.004,
});

/** A fortune teller's ball. Whoever asks it is seen in it. */
export const crystalBall: Recipe = async ({ photo, size, variant, strength }) => {
  const whole = await photo.at();
  const { width, height } = size ?? whole;
  const [turn, round] = [variant % 4, Math.floor(variant / 4)];
  const across = Math.round(Math.min(width * 0.84, height * 0.66));
  const [middle, centre] = [width / 2, height * 0.46];
  const table = centre + across * 0.56;
  const put = (drawn: string) => `<g transform="translate(${middle} ${centre}) scale(${across / 200})">${drawn}</g>`;

  const picture = await backdrop(tent(turn), { width, height });
  const cloth = color(tents[(turn + 1) % 4] as string);
  const top = await relief(
    `<ellipse cx="${middle}" cy="${table + height * 0.5}" rx="${width * 0.9}" ry="${height * 0.5}" fill="${tents[(turn + 1) % 4]}"/>`,
    { width, height },
    lamp,
    { depth: 0.4, grain: 0.05 },
  );
  picture.over(top.map((at) => [at[0] + cloth[0] * 0.4, at[1] + cloth[1] * 0.4, at[2] + cloth[2] * 0.4]));
  picture.add(
    Picture.paint({ width, height }, (x, y) =>
      scale(violet, 0.6 * Math.exp(-((Math.hypot(x - middle, y - centre) / across / 0.66) ** 2))),
    ),
  );
  const foot = await relief(
    put(
      '<path d="M-58 84C-62 104 -92 108 -94 130Q0 150 94 130C92 108 62 104 58 84Z" fill="#6a3a22"/><path d="M-70 72C-40 92 40 92 70 72L66 92C40 108 -40 108 -66 92Z" fill="#e0ab4a"/>',
    ),
    { width, height },
    lamp,
    { depth: 0.8, grain: 0.04 },
  );
  const shown = await closeUp(photo, { closer: [1, 1.16, 0.84, 0.95][(turn + round) % 4] as number });
  const seen = toArt(await resize(shown, across, across));
  const corner = [Math.round(middle - across / 2), Math.round(centre - across / 2)] as const;
  const shine = put(
    '<path d="M-84 -30C-76 -62 -52 -82 -22 -90C-46 -76 -66 -54 -74 -26C-77 -18 -87 -20 -84 -30Z" fill="#fff" fill-opacity=".6"/><ellipse cx="58" cy="66" rx="16" ry="5" transform="rotate(-42 58 66)" fill="#fff" fill-opacity=".35"/>',
  );
  picture.over(foot).over(inGlass(seen, { width, height }, ...corner));
  picture.over(await Picture.fromSvg(shine, { width, height }));
  const candles = [
    { x: 0.09, y: 0.8, size: 0.8 },
    { x: 0.91, y: 0.83, size: 0.9 },
  ];
  picture.over(await burning({ width, height }, candles));
  const stars = { seed: 11 + variant, count: 40, colors: ['#ffe9b0', '#c9a8ff'], size: 0.007, shape: 'spark' } as const;
  picture.add((await drifting({ width, height }, stars)).mask(beside(picture, middle, centre, across / 2)));
  const made = await fromArt(finish(picture, { bloom: 0.3, vignette: 0.3 }));
  return strength < 0.4 ? mixPhotos(await resize(whole, width, height, 'cover'), made, strength / 0.4) : made;
};

/** Nothing flies before the ball. */
const beside = ({ width, height }: Size, x: number, y: number, radius: number) =>
  new Float32Array(width * height).map((_, at) =>
    Math.hypot((at % width) - x, Math.floor(at / width) - y) > radius ? 1 : 0,
  );
