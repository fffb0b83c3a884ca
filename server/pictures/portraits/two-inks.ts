import { clamp, smooth } from '../../art/kit/color.ts';
import type { Photo } from '../base/photo.ts';
import { between, ink, screen } from '../techniques/inks.ts';

const paper = ink('#fbeedd');
const bright = ink('#ff6f59');
const dark = ink('#1d1a4b');

/** How far apart the dots of the dark ink are, in widths. */
const gap = 1 / 170;

/** A colourless photo as a print shop makes posters: one ink in soft tones, and a dark one in dots. */
export function inTwoInks({ width, height, data }: Photo): Photo {
  const out = new Uint8ClampedArray(data.length);
  const apart = width * gap;
  const [cos, sin] = [Math.cos(0.6), Math.sin(0.6)];
  for (let at = 0; at < width * height; at++) {
    const light = (data[at * 3] as number) / 255;
    const first = between(paper, bright, smooth(0.95, 0.42, light));
    const shade = smooth(0.6, 0.1, light);
    const dot = screen(at % width, Math.floor(at / width), apart, cos, sin);
    // A dot that covers a share of its square has this radius.
    const radius = Math.sqrt(shade / Math.PI) * 1.12;
    const cover = clamp((radius - dot) * apart + 0.5) * Number(shade > 0);
    out.set(between(first, dark, Math.max(cover, smooth(0.75, 0.97, shade))), at * 3);
  }
  return { width, height, data: out };
}
