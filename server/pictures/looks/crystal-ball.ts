import { color, mix, scale, smooth } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { clouds } from '../../art/kit/random.ts';
import { resize } from '../base/photo.ts';
import { mixPhotos } from '../base/tone.ts';
import { areApart } from '../places/at-home.ts';
import { cutOut, staged, type Turn } from '../places/in-place.ts';
import { type Scene, setBefore } from '../places/set-before.ts';
import type { Recipe } from '../recipe.ts';
import { closeUp } from './close-up.ts';
import { inCircle } from './in-circle.ts';
import { inGlass, sideInGlass } from './in-glass.ts';

/** The stand hides what is below this share of the ball's height. */
const above = 0.9;

/** How near people come in each picture. */
const nearness = [1, 1.16, 0.84, 0.95] as const;
const nearnessOf = ({ turn, round }: Pick<Turn, 'turn' | 'round'>) => nearness[(turn + round) % 4];

/** From the depth of the mist to where it shines, in the colours of each ball's room. */
const colours = [
  ['#2b1057', '#8a4fd0', '#ffd0f4'],
  ['#0b1c56', '#3f7fd8', '#d4f0ff'],
  ['#4a0f2e', '#d0567a', '#ffe0c0'],
  ['#063a3c', '#2fa596', '#e4ffd8'],
].map((hexes) => hexes.map(color));

/** The mist in which a fortune teller sees people. */
const mistOf = ({ turn }: Turn): Scene => {
  const [deep, middle, bright] = colours[turn] as [
    (typeof colours)[0][0],
    (typeof colours)[0][0],
    (typeof colours)[0][0],
  ];
  return {
    name: `crystal-mist-${turn}-2`,
    soft: 0.004,
    paint: (size) =>
      Picture.paint(size, (x, y) => {
        const [u, v] = [x / size.width, y / size.height];
        const drift = clouds(u * 2.2, v * 2.2, turn + 3, 3);
        const wisps = clouds(u * 3 + drift * 1.6, v * 4 + drift * 1.2, turn + 8, 4);
        const glow = smooth(0.75, 0.1, Math.hypot(u - 0.5, v - 0.42));
        const light = 0.7 * smooth(0.25, 0.8, wisps) + 0.35 * glow;
        return scale(
          light < 0.6 ? mix(deep, middle, light / 0.6) : mix(middle, bright, Math.min(1, (light - 0.6) / 0.6)),
          0.4 + 0.4 * light,
        );
      }),
    light: {
      key: [1.04, 1, 0.98],
      from: [0.35, -0.45, 0.75],
      around: mix([0.4, 0.4, 0.4], middle, 0.15),
      rim: scale(bright, 1.2),
    },
    finish: { bloom: 0.2, vignette: 0, grain: 0, saturation: 1.05 },
  };
};

const asTheyAre = (turn: Turn) => closeUp(turn.photo, (turn.size as Size).width, nearnessOf(turn), above);

/** Whoever asks it is seen in its mist; of what isn't somebody, a piece of the photo is. */
const vision = staged({
  placed: (people, { width }) => inCircle(people, width, above, 1.1),
  // A group that sat at a table would stand at the ball's foot.
  people: (people, turn) =>
    people.faces.length && Math.min(...people.faces.map(({ top }) => top)) > people.photo.height * 0.48
      ? asTheyAre(turn)
      : setBefore(people, mistOf(turn)),
  atHome: (_, turn) => asTheyAre(turn),
  whole: (_, turn) => asTheyAre(turn),
});

/** A fortune teller's ball. */
export const crystalBall: Recipe = async (brief) => {
  const { photo, variant, strength } = brief;
  const whole = await photo.at();
  const { width, height } = brief.size ?? whole;
  const side = sideInGlass({ width, height });
  const [turn, round] = [variant % 4, Math.floor(variant / 4)];
  const shown = areApart((await cutOut(photo))?.faces ?? [])
    ? await closeUp(photo, side, nearnessOf({ turn, round }), above)
    : await vision({ ...brief, strength: 0.5, size: { width: side, height: side } });
  const made = await inGlass(`glass-crystal-${turn + 1}`, shown, { width, height });
  return strength < 0.4 ? mixPhotos(await resize(whole, width, height, 'cover'), made, strength / 0.4) : made;
};
