/*
 * Draws a guide in which a finger drags the right end of a selection window over a strip of clip
 * frames. One list of keyframes, the window's end, drives the finger, the touch mark, the right
 * handle and the right shade, so they stay together; the left handle and shade stand still. The
 * layers go from the finger on top down to the strip.
 */
import type { AssetFile } from '../picture.ts';
import { pointingHand } from './pointing-hand.ts';
import { animation, box, circle, fill, gradient, group, layer, type Motion, path } from './shapes.ts';

/** Twice as large as the strip of frames that it lies on. */
const [width, height] = [824, 120];
const frames = 300;
const start = 232;

/** Where the window ends: a finger makes it shorter, then longer. */
const edge: [frame: number, x: number][] = [
  [66, 560],
  [122, 400],
  [146, 400],
  [214, 640],
];
/**
 * Turns the edge into positions at a fixed height, shifted by `dx`; each follower passes its own
 * distance from the edge.
 */
const along = (dx: number, y: number): Motion => edge.map(([frame, x]) => [frame, [x + dx, y]]);

/**
 * Eight tiles of 103 fill the width of 824 exactly.
 */
const tile = 103;
/** One frame of the clip; the sun goes down from frame to frame. */
const clipFrame = (at: number) =>
  layer([
    group([...path('M0 92C26 66 44 70 62 84C78 70 92 70 103 78L103 112L0 112Z'), fill('#35197E')], {
      at: [at * tile, 4],
    }),
    group([circle(26, 26, [52, 30 + at * 6]), fill('#FFF1CF')], { at: [at * tile, 4] }),
    group([box([tile + 1, 112], 0, [tile / 2, 56]), gradient(['#FFB56B', '#8A3FC0'], [0, 0], [30, 112])], {
      at: [at * tile, 4],
    }),
  ]);

/**
 * Centred 16 outside the window's end and 32 wide, so its inner side lies right on the edge.
 */
const handle = (at: Motion) =>
  layer([group([box([6, 32], 3), fill('#9C9C9C')]), group([box([32, 116], 3), fill('#FFFFFF')])], { at });
const dimmed = (at: Motion) => layer([group([box([width, 112], 0), fill('#000000', 62)])], { at });

function dragWindow(): string {
  // The finger arrives at 576, which is the first edge 560 plus 16, shrinks as if pressing before
  // the edge moves at 66, and grows back only after the edge has stopped at 214. Keyframes must
  // stay in rising order, so edge frames have to lie between 44 and 236.
  const finger = pointingHand({
    at: [
      [10, [690, 150]],
      [44, [576, 44]],
      ...edge.map(([frame, x]): [number, number[]] => [frame, [x + 16, 44]]),
      [236, [656, 44]],
      [264, [760, 150]],
    ],
    scale: [
      [44, 44],
      [56, 38],
      [222, 38],
      [234, 44],
    ],
    opacity: [
      [10, 0],
      [28, 100],
      [242, 100],
      [262, 0],
    ],
  });
  const touch = layer([group([circle(60), fill('#8E77F8')])], {
    at: along(16, 44),
    scale: [
      [46, 0],
      [60, 100],
      [220, 100],
      [234, 0],
    ],
  });
  const tiles = Array.from({ length: 8 }, (_, at) => clipFrame(at));
  return animation({
    size: [width, height],
    frames,
    layers: [
      finger,
      touch,
      handle(along(16, 60)),
      handle([start - 16, 60]),
      dimmed(along(width / 2 + 32, 60)),
      dimmed([start - 32 - width / 2, 60]),
      ...tiles,
    ],
  });
}

export const dragWindowFiles: AssetFile[] = [
  { path: 'lottie/video_guide/animation.json', make: async () => dragWindow() },
];
