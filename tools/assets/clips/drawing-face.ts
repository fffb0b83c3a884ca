/*
 * Makes a four-second clip in which a sketch becomes a lit face and then wears other hair and
 * make-up, before returning to the sketch. The scene paints these three states once, and the
 * function it returns only mixes two of them per frame, along a moving line of light. All states
 * share one place and one basic look, so that they cover each other.
 */
import { clamp, color, plus, scale, smooth } from '../../../server/art/kit/color.ts';
import { embed } from '../../../server/art/kit/effects.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture } from '../../../server/art/kit/picture.ts';
import { cast } from '../../../server/art/people/cast.ts';
import { drawFigure, type Person } from '../../../server/art/people/figure.ts';
import { type Lighting, paintPerson } from '../../../server/art/people/person.ts';
import type { Scene } from '../../art/clips/film.ts';
import type { AssetFile } from '../picture.ts';
import { clipFiles } from './silent.ts';

const studio: Lighting = {
  key: { color: [1.02, 0.94, 0.9], from: [-0.6, -0.5, 0.6] },
  sky: [0.38, 0.36, 0.44],
  ground: [0.26, 0.22, 0.28],
  rim: { color: [1.6, 0.9, 2.4], from: [0.85, -0.4, 0], width: 8 },
};

const plain: Person = { look: { ...cast.mia, hair: 21 }, outfit: 'tee', colors: ['#8a7bff'], build: 0.86, lean: 2 };
const madeUp: Person = {
  ...plain,
  look: { ...plain.look, hairColor: '#c9416a', lips: '#c2203f', lids: '#8a5bff', blush: 0.7 },
};
const [ink, paper] = ['#5a45b0', '#f1ebff'];
const sketched: Person = {
  ...plain,
  look: { ...plain.look, skin: paper, hairColor: '#cfc0f2', lips: ink },
  colors: [paper, paper, paper],
  line: ink,
};

const seconds = 4;
/**
 * Starts of the changes as parts of a round. The list must begin at 0 and ascend so that a step is
 * found for any time.
 */
const steps = [0, 0.33, 0.67];

/** A sketch turns into a face, which then tries other hair and make-up; a line of light goes before each change. */
const scene: Scene = async (size) => {
  const { width, height } = size;
  const place = { x: width * 0.49, y: height * 0.5, head: height * 0.66 };
  const ground = Picture.paint(size, (x, y) =>
    scale(color('#5a3fa0'), 0.75 - 0.8 * Math.hypot(x / width - 0.5, (y / height - 0.45) * 0.7)),
  );
  const lit = async (person: Person) =>
    finish(embed(ground.copy(), await paintPerson(person, size, place, studio), 0.2), { bloom: 0.2, grain: 0 });
  const sketch = finish(ground.copy(), { grain: 0 }).over((await drawFigure(sketched, size, place)).flat);
  const states = [sketch, await lit(plain), await lit(madeUp)];
  return (second) => {
    const part = (second / seconds) % 1;
    const at = steps.findLastIndex((start) => part >= start);
    const [from, to] = [states[at] as Picture, states[(at + 1) % 3] as Picture];
    // A change takes a fifth of the round, 0.8 seconds, and then the new state rests. At 1.6
    // seconds part is 0.4 and share 0.35.
    const share = clamp((part - (steps[at] as number)) / 0.2);
    // Runs from 72 pixels left of a picture 720 wide to 72 beyond it, enough to hide the slant of
    // 20 pixels either way.
    const edge = (-0.1 + 1.2 * smooth(0, 1, share)) * width;
    const picture = from.copy();
    return picture.map((own, x, y) => {
      const far = x - edge + (y / height - 0.5) * 40;
      // So far ahead of the line its glow is close to nothing.
      if (far > 60) return own;
      const pixel = (y * width + x) * 4;
      const seen = far < 0 ? ([0, 1, 2].map((c) => to.data[pixel + c]) as [number, number, number]) : own;
      return plus(seen, scale([0.55, 0.3, 1], Math.exp(-Math.abs(far) / 7) * 0.9));
    });
  };
};

export const drawingFaceFiles: AssetFile[] = clipFiles({
  scene,
  size: { width: 720, height: 480 },
  seconds,
  clip: 'videos/drawing_face.mp4',
});
