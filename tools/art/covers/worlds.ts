/*
 * Paints two covers in which a person merges with a scene, and the plain photo that belongs to the
 * first. The double exposure works below the level of portrait: it draws and lights the figure
 * itself, because it needs the masks of body and hair to decide for each pixel how much forest,
 * skin or paper shows. The neon cover leaves that work to portrait and only supplies a backdrop, a
 * light and a person.
 */
import { type Color, clamp, color, mix, scale, smooth } from '../../../server/art/kit/color.ts';
import { lightness } from '../../../server/art/kit/effects.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { clouds } from '../../../server/art/kit/random.ts';
import { cast } from '../../../server/art/people/cast.ts';
import { drawFigure, type Person } from '../../../server/art/people/figure.ts';
import { type Lighting, lightFigure } from '../../../server/art/people/person.ts';
import { gridSunset } from '../../../server/art/scenes/retro.ts';
import { mistyWoods } from '../../../server/art/scenes/woods.ts';
import { type Draw, placeIn, portrait, snapshot } from './compose.ts';

/** A face and a forest on one piece of film. */
async function doubleExposure(size: Size): Promise<Picture> {
  const { width, height } = size;
  const person: Person = {
    look: { ...cast.ada, isProfile: true },
    outfit: 'sweater',
    colors: ['#7d8b8e'],
    lean: -4,
    build: 0.88,
    line: '#101c20',
  };
  // The pose and the profile are repeated in the picture before, at the end of the file; the two
  // have to change together to stay in line.
  const figure = await drawFigure(person, size, placeIn(size, { x: 0.47, y: 0.44, head: 0.44 }));
  const lit = lightFigure(figure, {
    key: { color: [1.2, 1.2, 1.2], from: [-0.7, -0.4, 0.55] },
    sky: [0.36, 0.4, 0.42],
    ground: [0.16, 0.2, 0.2],
  });
  const woods = await mistyWoods(size);
  // Scattered by remainders and not by chance, so the flock is the same each time. The first four
  // are 0, 73, 146 and 29 to the right of 400, and the sizes go round 7, 11, 15 and 19.
  const birds = Array.from({ length: 9 }, (_, k) => {
    const [x, y, s] = [400 + ((k * 73) % 190), 90 + ((k * 47) % 170), 7 + (k % 4) * 4];
    return `<path d="M${x - s * 2} ${y - s * 0.5}Q${x - s} ${y - s * 1.3} ${x} ${y}Q${x + s} ${y - s * 1.4} ${x + s * 2} ${y - s * 0.7}" stroke="#20383c" stroke-width="${s / 4}" fill="none" stroke-linecap="round"/>`;
  }).join('');
  const out = Picture.paint(size, (x, y) => {
    const at = y * width + x;
    const paper = mix(color('#f3ede2'), color('#dfe3de'), y / height);
    const cover = figure.whole[at] as number;
    // Besides saving work, this keeps the division below away from a cover of zero.
    if (cover < 0.01) return paper;
    // The lit colors are weighted by cover, so dividing gives the true brightness at soft edges:
    // 0.3 at a cover of one half counts as 0.6.
    const face =
      lightness([lit.data[at * 4] as number, lit.data[at * 4 + 1] as number, lit.data[at * 4 + 2] as number]) / cover;
    const trees: Color = [
      woods.data[at * 4] as number,
      woods.data[at * 4 + 1] as number,
      woods.data[at * 4 + 2] as number,
    ];
    const isHair = (figure.hair[at] as number) > 0.5;
    // Skin color shows above the middle and is gone at 62% of the height, where only trees are
    // left. Hair takes much less of it than the face, so the forest is clearest there.
    const onFace = smooth(0.62, 0.5, y / height) * (isHair ? 0.25 : 0.72);
    // Hair starts at 0.34, otherwise dark hair would swallow the trees in it.
    const light = clamp(isHair ? 0.34 + face * 1.5 : face * 1.25, 0, 1.15);
    const portrayed = scale(mix(trees, color('#f0d9c4'), onFace * 0.66), 0.14 + light);
    // From about 84% of the height down the figure dissolves into the paper, with a ragged edge
    // from the noise.
    const dissolve = smooth(1.02, 0.84, y / height + 0.08 * clouds(x / 60, y / 60, 4, 3));
    return mix(paper, portrayed, cover * dissolve);
  });
  // Laid on after the painting, in units of 640 by 960, so neither paper nor person hides the
  // birds.
  out.over(await Picture.fromSvg(birds, size, '0 0 640 960'));
  return finish(out, { bloom: 0.15, exposure: 1.45, vignette: 0.12, saturation: 1.1, shadows: color('#0c2430', 0.6) });
}

/**
 * Pink and blue come from opposite sides, so each half of the face gets a color of its own.
 */
const neonLight: Lighting = {
  key: { color: [0.95, 0.2, 0.72], from: [-0.85, -0.2, 0.4] },
  fill: { color: [0.05, 0.42, 0.75], from: [0.85, -0.1, 0.42] },
  sky: [0.26, 0.14, 0.42],
  ground: [0.4, 0.08, 0.42],
  rim: { color: [3, 0.9, 2.4], from: [-0.2, -0.95, 0], width: 10 },
};

async function retroWave(size: Size): Promise<Picture> {
  return portrait(size, gridSunset(size), {
    person: {
      look: { ...cast.kai, hair: 8, glasses: 2, hairColor: '#2a1a3a', mouth: 'happy02' },
      outfit: 'suit',
      colors: ['#f4f0ff', '#ff5ab8', '#ff5ab8'],
      lean: -4,
    },
    pose: { x: 0.48, y: 0.45, head: 0.33 },
    light: neonLight,
    soft: 0.002,
    wrap: 0.5,
    finish: { bloom: 0.75, saturation: 1.12 },
  });
}

export const worldCovers: Record<string, Draw> = {
  'double-exposure': doubleExposure,
  'double-exposure-before': (size) =>
    snapshot(
      size,
      {
        look: { ...cast.ada, isProfile: true },
        outfit: 'sweater',
        colors: ['#b59a7c'],
        lean: -4,
        build: 0.88,
      },
      { x: 0.47, y: 0.44, head: 0.44 },
      'garden',
    ),
  'retro-wave': retroWave,
};
