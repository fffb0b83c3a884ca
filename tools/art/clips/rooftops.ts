/*
 * Paints a town at night with a swimming whale, and makes two films of it. What stands still, the
 * sky, houses and windows, is built once for a size; each second then works on a copy, to which
 * the whale and its shadow are added. The shared scene comes back without finish, so each film
 * sets its own bloom and exposure. One film shows it plainly, the other blurs and darkens it until
 * a line of text has been written below.
 */
import { blur, blurPlane } from '../../../server/art/kit/blur.ts';
import { clamp, color, mix, scale, smooth } from '../../../server/art/kit/color.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { seeded } from '../../../server/art/kit/random.ts';
import { makeSky } from '../../../server/art/scenes/sky.ts';
import { whale } from '../../../server/art/scenes/whale.ts';
import type { Film } from './film.ts';

const quiet = { grain: 0.007 };
const view = '0 0 640 960';
/** Goes round once in so many seconds, from -1 to 1. */
const wave = (second: number, round: number, from = 0) => Math.sin(((second + from) / round) * 2 * Math.PI);

/** Roofs at night with a whale above them. */
export async function rooftops(size: Size): Promise<(second: number) => Promise<Picture>> {
  const { width, height } = size;
  const sky = makeSky({
    colors: [
      [0, color('#f0a070', 0.75)],
      [0.16, color('#a05a8a', 0.6)],
      [0.42, color('#3a3a84', 0.5)],
      [0.85, color('#101440', 0.5)],
    ],
    stars: 0.7,
    sun: { across: -0.16, up: 0.6, color: color('#fff0d8', 0.7), size: 0.05, halo: 0.2 },
    clouds: [{ amount: 0.36, lit: color('#f0b0a0', 0.7), shade: color('#5a4a8a', 0.5), seed: 6, streaks: true }],
  });
  // The sky is asked by distance from the middle and height above the horizon, both in picture
  // heights. Below 0.86 of the height the value stays 0, the colour of the horizon.
  const base = Picture.paint(size, (x, y) => sky((x - width / 2) / height, Math.max(0, 0.86 - y / height)));
  // A fixed seed gives the same town on each run. The order of the calls matters: one more or one
  // fewer changes the houses after it.
  const random = seeded(12);
  let roofs = '';
  let panes = '';
  for (const [row, fill, roof] of [
    [0, '#4a3f74', '#5c4a80'],
    [1, '#2f2a58', '#43356a'],
    [2, '#1a1838', '#2c244e'],
  ] as const) {
    // Later rows start lower and are drawn over earlier ones, so they look nearer. The row runs on
    // to 660, past the view's edge at 640, to leave no gap there.
    for (let x = -30 - row * 20; x < 660; ) {
      const wide = 62 + random() * 60 + row * 18;
      const top = 700 + row * 62 - random() * 70;
      const peak = 26 + random() * 34;
      roofs += `<path d="M${x} 980V${top}H${x + wide}V980Z" fill="${fill}"/><path d="M${x - 6} ${top}L${x + wide / 2} ${top - peak}L${x + wide + 6} ${top}Z" fill="${roof}"/>`;
      if (random() > 0.5) roofs += `<path d="M${x + wide * 0.7} ${top - 8}v-34h12v40Z" fill="${fill}"/>`;
      for (let pane = 0; pane < 5; pane++) {
        // A skipped pane uses one random number, a drawn one three. Its right edge stays at least
        // 7 units inside the wall, since it starts at most at wide − 20 and is at most 13 wide.
        if (random() < 0.5)
          panes += `<rect x="${x + 10 + random() * (wide - 30)}" y="${top + 16 + random() * 90}" width="${9 + row * 2}" height="${13 + row * 3}" rx="1.5" fill="#ffc870"/>`;
      }
      x += wide + 2;
    }
  }
  const town = await Picture.fromSvg(roofs, size, view);
  const windows = await Picture.fromSvg(panes, size, view);
  base.over(town).add(windows, 1.9);
  return async (second) => {
    // The base is shared by all seconds, so without a copy the whales and shadows would pile up.
    const picture = base.copy();
    // The sideways and the upward swing both take four seconds, a quarter round apart, so the
    // whale follows a small closed loop and ends where it began.
    const x = 0.5 + 0.035 * wave(second, 4);
    const swimming = await whale(
      size,
      {
        x,
        y: 0.44 + 0.01 * wave(second, 4, 1),
        long: 0.86,
        second: second * 1.428,
        lean: -7,
        colors: ['#5a78c8', '#ffe2d0', '#20285a'],
      },
      { key: [0.95, 0.66, 0.56], from: [-0.45, -0.7, 0.5], ambient: [0.32, 0.3, 0.52], rim: [1.5, 0.95, 0.7] },
    );
    // The shadow is the whale's blurred outline, moved down by 0.34 of the height: at a height of
    // 960, row 720 looks up row 394. It fades in from 0.68 to 0.78 of the height, so the sky stays
    // clear, and takes at most 45% of the light.
    const shadow = blurPlane(swimming.coverage(), width, height, width * 0.05);
    const under = Math.round(height * 0.34);
    picture.map((at, column, row) => {
      const dark =
        row > under ? (shadow[(row - under) * width + column] as number) * smooth(0.68, 0.78, row / height) : 0;
      return scale(at, 1 - 0.45 * dark);
    });
    // The whale comes after the shadow, which would otherwise darken it too.
    picture.over(swimming);
    return picture;
  };
}

export const paperWhale: Film = {
  seconds: 4,
  mood: { chord: [146.8, 220, 261.6, 349.2], air: 0.05, bells: 2 },
  scene: async (size) => {
    const sceneOf = await rooftops(size);
    return async (second) => finish(await sceneOf(second), { bloom: 0.45, exposure: 1.15, ...quiet });
  },
};

/** A line is being written, and what it says comes true above it. */
export const textToVideo: Film = {
  seconds: 4,
  still: 2.6,
  mood: { chord: [130.8, 196, 261.6, 392], air: 0.04, bells: 2 },
  scene: async (size) => {
    const sceneOf = await rooftops(size);
    const words = [64, 112, 50, 92, 120, 74, 134, 56];
    return async (second) => {
      // With the larger edge first, smooth falls, so the text is gone again at second 4 and meets
      // the empty start. The scene clears from 0.5 on, later than the writing, so the words seem
      // to cause it.
      const written = smooth(0.1, 1.7, second) * smooth(4, 3.7, second);
      const seen = smooth(0.5, 2, second) * smooth(4, 3.6, second);
      const scene = await sceneOf(second);
      const picture = seen < 0.98 ? blur(scene, (1 - seen) * size.width * 0.05) : scene;
      // This changes the picture in place, which is fine because rooftops hands out a new copy for
      // each second.
      picture.map((at) => scale(mix(color('#1a1038'), at, 0.25 + 0.75 * seen), 0.35 + 0.65 * seen));
      // Spreads the written length over the words, 702 units in all. Half written leaves 351: the
      // first four words take 318 and the fifth shows 33, with the cursor 9 units behind it.
      let [x, y, left] = [62, 806, written * words.reduce((sum, word) => sum + word, 0)];
      let bars = '';
      let cursor = [62, 806];
      for (const word of words) {
        // The sixth word would end at 654, so it opens the second line.
        if (x + word > 580) [x, y] = [62, y + 42];
        const shown = clamp(left, 0, word);
        if (shown > 2) {
          bars += `<rect x="${x}" y="${y}" width="${shown}" height="17" rx="8.5" fill="#ffffff" fill-opacity=".92"/>`;
          cursor = [x + shown + 9, y];
        }
        left -= word;
        x += word + 16;
      }
      const blink = Math.floor(second * 4) % 2 === 0 ? 1 : 0.25;
      const panel = `<defs><linearGradient id="b" x1="0" x2="1"><stop offset="0" stop-color="#dd40ff"/><stop offset="1" stop-color="#4800ff"/></linearGradient></defs>
        <rect x="30" y="774" width="580" height="146" rx="28" fill="#120c24" fill-opacity=".78" stroke="#ffffff" stroke-opacity=".22" stroke-width="2"/>${bars}
        <rect x="${cursor[0]}" y="${(cursor[1] as number) - 6}" width="5" height="29" rx="2.5" fill="#dd40ff" fill-opacity="${blink}"/>
        <circle cx="562" cy="872" r="29" fill="url(#b)"/><path d="M562 859L566 868L575 872L566 876L562 885L558 876L549 872L558 868Z" fill="#fff"/>`;
      // The panel is laid on after finish, so that bloom and grain don't touch its text.
      const done = finish(picture, { bloom: 0.45, ...quiet });
      return done.over(await Picture.fromSvg(panel, size, view));
    };
  },
};
