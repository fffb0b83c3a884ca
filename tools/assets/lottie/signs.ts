/*
 * Draws four small status animations: two ticks, a loading ring and level bars. The ticks are
 * drawn with lines whose visible part grows from nothing, and they come to rest before the last
 * frame. The ring and the bars end in the state in which they began, so they can repeat without a
 * jump.
 */
import type { AssetFile } from '../picture.ts';
import { animation, box, circle, fill, gradient, group, layer, type Motion, path, stroke, trim } from './shapes.ts';

const white = '#FFFFFF';

/** A disc springs up and a tick draws itself on it. */
function savedTick(): string {
  // Overshoots to 110 percent at frame 16 and settles at 26, which gives the spring.
  const disc = layer([group([circle(92), gradient(['#49E795', '#13B267'], [-30, -40], [30, 40])])], {
    at: [60, 60],
    scale: [
      [0, 0],
      [16, 110],
      [26, 100],
    ],
  });
  // Unseen until frame 9, then it widens past the disc and fades. At 124 percent its 92 units
  // become about 114, still inside the picture of 120.
  const halo = layer([group([circle(92), stroke('#2EDB84', 3)])], {
    at: [60, 60],
    scale: [
      [10, 90],
      [40, 124],
    ],
    opacity: [
      [9, 0],
      [10, 70],
      [40, 0],
    ],
  });
  const tick = layer([group([...path('M-20 1L-6 15L21 -14'), stroke(white, 9), drawnFrom(14, 34)])], { at: [60, 60] });
  return animation({ size: [120, 120], frames: 60, layers: [tick, disc, halo] });
}

/**
 * The start stays at 0 while the end runs to 100 percent. It has to follow the path in the same
 * group, since a trim acts on the lines before it.
 */
const drawnFrom = (start: number, end: number) =>
  trim(0, [
    [start, 0],
    [end, 100],
  ]);

/** The tick of a finished job; small, so it is nothing but lines. */
function doneTick(): string {
  const ring = layer([group([circle(54), stroke('#2EDB84', 6), drawnFrom(0, 26)])], { at: [33, 33] });
  // Starts at frame 18, while the ring is still closing until 26, so the two strokes overlap in
  // time.
  const tick = layer([group([...path('M-12 0.5L-3.5 9L12.5 -8'), stroke('#2EDB84', 6.5), drawnFrom(18, 36)])], {
    at: [33, 33],
  });
  return animation({ size: [66, 66], frames: 60, layers: [tick, ring] });
}

/** An arc that runs round its own track. */
function ring(): string {
  const frames = 60;
  const turn: Motion = [
    [0, 0],
    [frames, 360],
  ];
  const at: [number, number] = [42, 42];
  // Steady motion matters here: with easing the arc would slow down at the end of each round. It
  // shows 28 percent of the circle.
  const arc = layer([group([circle(50), stroke(white, 6), trim(0, 28)])], { at, turn, isSteady: true });
  const track = layer([group([circle(50), stroke(white, 6, 25)])], { at });
  return animation({ size: [84, 84], frames, layers: [arc, track] });
}

/** Four level bars that move as if to music. */
function levelBars(): string {
  const frames = 72;
  const levels = [
    [14, 34, 20, 40, 14],
    [38, 18, 44, 22, 38],
    [22, 42, 16, 32, 22],
    [32, 14, 30, 18, 32],
  ];
  const bars = levels.map((heights, at) => {
    // Five heights fall on frames 0, 18, 36, 54 and 72. The last must equal the first, or the bar
    // jumps when the loop starts over. Boxes are centred, so a bar grows up and down alike.
    const size: Motion = heights.map((height, beat): [number, number[]] => [(beat * frames) / 4, [7, height]]);
    return layer([group([box(size, 3.5), fill(white)])], { at: [15 + at * 12, 33] });
  });
  return animation({ size: [66, 66], frames, layers: bars });
}

export const signFiles: AssetFile[] = [
  { path: 'lottie/save_success.json', make: async () => savedTick() },
  { path: 'lottie/render_done/done.json', make: async () => doneTick() },
  { path: 'lottie/video_loading.json', make: async () => ring() },
  { path: 'lottie/anim_playing.json', make: async () => levelBars() },
];
