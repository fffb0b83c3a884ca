import { type Color, color, scale } from '../../art/kit/color.ts';
import { lights } from '../../art/kit/effects.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { type ReliefLight, relief } from '../../art/kit/relief.ts';
import { drifting } from '../../art/scenes/things.ts';
import { tell } from '../../clips/scene/story.ts';
import type { Face } from '../base/faces.ts';
import { fromArt, toArt } from '../base/photo.ts';
import { at, somebodyAt } from '../places/in-place.ts';
import { openPlace } from '../places/said.ts';
import type { Layer } from '../places/set-before.ts';
import { stand } from '../places/standing.ts';

/** What the ball knows, a row for each time that it is asked. */
const fates = [
  ['a kitten in the garden', 'a hot air balloon in the mountains', 'a house at the lake', 'a puppy in the meadow'],
  [
    'a castle in the meadow at sunset',
    'a red car on the road',
    'a ship at sea at sunset',
    'a white horse on the beach',
  ],
] as const;

const [violet, gold] = [color('#8a5cff'), color('#ffcf7a')];
const lamp: ReliefLight = { key: [1.2, 0.95, 0.7], from: [-0.4, -0.6, 0.7], ambient: [0.3, 0.24, 0.4], rim: gold };

async function seen(fate: string, across: number): Promise<Picture> {
  const script = tell(fate);
  const place = await fromArt(await openPlace(script).paint({ width: across, height: across }));
  const [role] = script.cast;
  if (!role) return toArt(place);
  const [wide, high] = role.thing.box;
  const tall = Math.min(0.56, (0.7 * high) / wide) * across;
  return toArt(await stand(place, role, { x: across / 2, foot: across * 0.84, tall }, script));
}

/** Twice as fine as it is shown, since glass enlarges. */
const finer = 2;

/** Bends a picture as a ball of glass does, and darkens it towards the rim. */
function inGlass(picture: Picture, size: Size, x0: number, y0: number): Picture {
  const glass = new Picture(size.width, size.height);
  const radius = picture.width / 2 / finer;
  for (let y = 0; y < radius * 2; y++)
    for (let x = 0; x < radius * 2; x++) {
      const [u, v] = [(x - radius) / radius, (y - radius) / radius];
      const far = Math.hypot(u, v);
      const cover = Math.min(1, (1 - far) * radius);
      if (cover <= 0) continue;
      const bend = 0.72 + 0.28 * far ** 3;
      const [across, down] = [u, v].map((way) => Math.floor((1 + way * bend) * radius * finer)) as [number, number];
      const from = 4 * (down * picture.width + across);
      const to = 4 * ((y + Math.round(y0)) * size.width + x + Math.round(x0));
      const light = 1.25 - 0.8 * far ** 4;
      const rim = 0.5 * far ** 7;
      for (let part = 0; part < 3; part++)
        glass.data[to + part] =
          ((picture.data[from + part] as number) * light + (violet[part] as number) * rim) * cover;
      glass.data[to + 3] = cover;
    }
  return glass;
}

/** How large the ball is, and its middle: below a chin, or small in the corner that a face leaves when it fills the picture. */
function spotIn({ width, height }: Size, faces: readonly Face[]): { across: number; middle: number } {
  const room = height - Math.max(0, ...faces.map(({ bottom }) => bottom));
  const across = Math.min(width * 0.46, height * 0.34);
  if (room > across * 0.7) return { across: Math.round(Math.min(across, room)), middle: width / 2 };
  const [first] = faces;
  const isLeft = first && first.left + first.right > width;
  return { across: Math.round(across * 0.7), middle: width * (isLeft ? 0.2 : 0.8) };
}

const ball = (fate: string): Layer => ({
  isEverywhere: true,
  isWorn: true,
  async draw(size, people) {
    const { across, middle } = spotIn(size, people?.faces ?? []);
    const [x, y] = [middle - across / 2, size.height * 0.95 - across];
    const put = (drawn: string) =>
      `<g transform="translate(${middle} ${y + across / 2}) scale(${across / 200})">${drawn}</g>`;
    const foot = await relief(
      put(
        '<path d="M-58 84C-62 104 -92 108 -94 130Q0 150 94 130C92 108 62 104 58 84Z" fill="#6a3a22"/><path d="M-70 72C-40 92 40 92 70 72L66 92C40 108 -40 108 -66 92Z" fill="#e0ab4a"/>',
      ),
      size,
      lamp,
      { depth: 0.8, grain: 0.04 },
    );
    const shine = put(
      '<path d="M-74 -34C-66 -66 -38 -84 -8 -86C-34 -74 -52 -54 -58 -28C-60 -18 -78 -20 -74 -34Z" fill="#fff" fill-opacity=".7"/><ellipse cx="46" cy="58" rx="20" ry="8" transform="rotate(-40 46 58)" fill="#fff" fill-opacity=".3"/>',
    );
    return foot.over(inGlass(await seen(fate, across * finer), size, x, y)).over(await Picture.fromSvg(shine, size));
  },
});

/** Glows around the ball, also on who sits behind it. */
const glow: Layer = {
  isLight: true,
  isEverywhere: true,
  async draw(size, people) {
    const { across, middle } = spotIn(size, people?.faces ?? []);
    const y0 = size.height * 0.95 - across / 2;
    return Picture.paint(size, (x, y) =>
      scale(violet, 0.36 * Math.exp(-((Math.hypot(x - middle, y - y0) / across / 0.7) ** 2))),
    );
  },
};

const tents: readonly [string, string, string, string] = ['#3a1a5a', '#5a1a3a', '#1a2f5a', '#1a4a4a'];

/** Somebody at a fortune teller's, whose ball shows what comes. */
export const crystalBall = somebodyAt((turn) => {
  const seed = 11 + turn.turn + 4 * turn.round;
  const cloth = color(at(turn, tents));
  const tints: Color[] = [gold, violet];
  return {
    name: `tent-${turn.turn}`,
    // Folds of cloth that fall from the middle.
    paint: (size) =>
      Picture.paint(size, (x, y) => {
        const [u, v] = [x / size.width - 0.5, y / size.height + 0.25];
        const fold = 0.6 + 0.4 * Math.sin((Math.atan2(u, v) * 26) / Math.PI + Math.sin(v * 5));
        return scale(cloth, fold * (1.5 - v));
      }).add(lights(size, turn.turn + 1, 40, tints, 0.04, [0, 0.5]), 0.7),
    soft: 0.004,
    light: { key: [1.1, 0.92, 0.86], from: [-0.4, 0.4, 0.7], around: [0.42, 0.36, 0.5], rim: [0.9, 0.7, 1.5] },
    front: [
      glow,
      ball(at(turn, fates[turn.round % fates.length] as (typeof fates)[0])),
      {
        isLight: true,
        draw: (size) => drifting(size, { seed, count: 50, colors: ['#ffe9b0', '#c9a8ff'], size: 0.008, shape: 'leaf' }),
      },
    ],
    finish: { bloom: 0.4, vignette: 0.35 },
  };
});
