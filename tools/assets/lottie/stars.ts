/*
 * Draws two loading animations out of one star shape with a pink to violet gradient. Motion can be
 * given to the star's inner group, which moves the outline under a fixed light, or to the layer,
 * which moves outline and light together. In both scenes every value except the turn is back at
 * its start by the last frame.
 */
import { spark } from '../logo.ts';
import type { AssetFile } from '../picture.ts';
import { animation, gradient, group, layer, type Motion, type Placing, path } from './shapes.ts';

/** A star whose light stays where it is while the star turns. */
const star = (radius: number, motion: Placing = {}) => [
  group(path(spark(0, 0, radius)), motion),
  gradient(['#FFE6FF', '#E45CFF'], [-radius * 0.4, -radius * 0.8], [radius * 0.3, radius * 0.9]),
];

/** Three stars in a row light up one after the other. */
function starsInTurn(): string {
  const frames = 90;
  const stars = [0, 1, 2].map((at) => {
    // The stars start at frames 2, 18 and 34, so each begins as the one before reaches its peak.
    // The last is at rest by frame 80, before the loop ends at 90.
    const start = 2 + at * 16;
    const beat = (rest: number, peak: number): Motion => [
      [0, rest],
      [start, rest],
      [start + 16, peak],
      [start + 46, rest],
    ];
    return layer(star(14), { at: [26 + at * 34, 60], scale: beat(72, 112), opacity: beat(28, 100) });
  });
  return animation({ size: [120, 120], frames, layers: stars });
}

/** A large star turns while two small ones answer it. */
function turningStars(): string {
  const frames = 56;
  const beat = (rest: number, peak: number): Motion => [
    [0, rest],
    [frames / 2, peak],
    [frames, rest],
  ];
  const turn = (degrees: number): Motion => [
    [0, 0],
    [frames, degrees],
  ];
  // Turns against the large star and is biggest at frame 28, just when the large one is smallest.
  // Turn and scale go to the inner group, opacity to the layer.
  const small = (radius: number, at: [number, number]) =>
    layer(star(radius, { turn: turn(-90), scale: beat(64, 108) }), { at, opacity: beat(45, 100) });
  const large = layer(star(31, { turn: turn(90), scale: beat(100, 80) }), { at: [42, 55] });
  return animation({ size: [100, 100], frames, layers: [small(14, [77, 24]), small(9.5, [79, 76]), large] });
}

export const starFiles: AssetFile[] = [
  { path: 'lottie/stars_loading.json', make: async () => starsInTurn() },
  { path: 'lottie/loading_stars.json', make: async () => turningStars() },
];
