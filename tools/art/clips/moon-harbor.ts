/*
 * Draws two sailing ships on a flooded bay as a four-second film. The bay is painted once for a
 * size, a little wider than the frame, and each second works on a freshly panned cut of it. Onto
 * that cut go the rippled reflections, then the ships, then the drifting dust, and finish comes
 * last. The ships and their reflections share one drawing and the same positions, so they stay
 * together.
 */
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { noise } from '../../../server/art/kit/random.ts';
import { relief } from '../../../server/art/kit/relief.ts';
import { moon } from '../../../server/art/scenes/places.ts';
import { drifting } from '../../../server/art/scenes/things.ts';
import type { Film } from './film.ts';
import { pan } from './pan.ts';

const sails = `<path d="M-120 0C-60 16 70 16 136 -14L104 46C60 62 -50 62 -92 44Z" fill="#7a4a34"/><path d="M-118 2C-60 18 70 18 134 -12L130 -2C70 28 -60 28 -114 12Z" fill="#e8c98a"/>
  <path d="M-44 6V-210M34 4V-244M92 -4V-170" stroke="#5a3a2c" stroke-width="7"/>
  <path d="M-90 -196C-30 -186 -10 -186 0 -196L6 -120C-24 -104 -64 -104 -96 -116ZM-98 -106C-60 -94 -20 -94 8 -108L12 -26C-30 -10 -70 -12 -106 -24Z" fill="#f4f0e8"/>
  <path d="M-8 -230C24 -220 56 -220 80 -232L86 -140C50 -124 20 -126 -12 -138ZM-14 -126C20 -114 54 -114 90 -130L94 -34C56 -18 20 -18 -18 -32Z" fill="#fffaf0"/>
  <path d="M62 -156C86 -150 104 -150 122 -158L128 -60C104 -50 84 -50 60 -58Z" fill="#ece6dc"/><path d="M34 -244L70 -254L34 -262Z" fill="#e0483a"/>`;

/** A ship and its image in the water; `lean` in degrees. */
const ship = (x: number, y: number, size: number, lean: number) =>
  `<g transform="translate(${x} ${y}) rotate(${lean}) scale(${size})">${sails}</g>`;
/**
 * Flips the drawing about a waterline 33 units below its origin: there y + 66 · size − 33 · size
 * equals the ship's own y + 33 · size. The lean is negated because a mirrored tilt goes the other
 * way.
 */
const image = (x: number, y: number, size: number, lean: number) =>
  `<g transform="translate(${x} ${y + 66 * size}) rotate(${-lean}) scale(${size} ${-size})">${sails}</g>`;

/** Breaks a mirrored picture as small waves do. */
function broken(picture: Picture, second: number): Picture {
  const { width, height } = picture;
  const out = new Picture(width, height);
  for (let y = 0; y < height; y++) {
    const shift = Math.round(width * 0.011 * (noise((y / height) * 190, 3 + second * 2) - 0.5));
    const from = y * width * 4;
    // Four values make a pixel, so a shift of -3 skips the row's first 12 values. Without the cut,
    // the copy would run into a neighbouring row.
    const cut = Math.abs(shift) * 4;
    if (shift < 0) out.data.set(picture.data.subarray(from + cut, from + width * 4), from);
    else out.data.set(picture.data.subarray(from, from + width * 4 - cut), from + cut);
  }
  return out;
}

/** Sailing ships in a bay of silver dust, the earth behind their masts. */
export const moonHarbor: Film = {
  seconds: 4,
  mood: { chord: [98, 146.8, 220, 293.7], air: 0.03, bells: 1 },
  scene: async (size: Size) => {
    const more = 0.14;
    // The 2 extra pixels are for pan, which also reads the column and the row after the last one
    // shown.
    const wide = { width: Math.round(size.width * (1 + more)) + 2, height: size.height + 2 };
    const bay = moon(wide, {
      horizon: 0.56,
      sun: { across: -0.08, up: 0.26, size: 0.2 },
      seed: 2,
      flooded: true,
    });
    const light = { key: [1.3, 1.22, 1.08], from: [-0.7, -0.5, 0.5], ambient: [0.16, 0.18, 0.26] } as const;
    const viewBox = '0 0 640 960';
    return async (second) => {
      // Goes from -0.25 to 0.25 in four seconds, which moves the left edge from 0.0525 to 0.0875
      // of the frame's width, within the spare 0.14.
      const way = (second / 4 - 0.5) * 0.5;
      const picture = pan(bay, size, (more / 2) * size.width * (1 + way), 0);
      // What is nearer passes faster.
      const far = [470 - 64 * way, 560, 0.5, 1.2 * Math.sin(second * 1.57)] as const;
      const near = [230 - 120 * way, 690, 1.05, 1.6 * Math.sin(second * 1.57 + 1)] as const;
      const below = await relief(image(...far) + image(...near), size, light, { viewBox });
      picture.over(broken(below, second), 0.5);
      picture.over(await relief(ship(...far) + ship(...near), size, light, { viewBox, depth: 0.9 }));
      const dust = { seed: 3, count: 70, colors: ['#dfe8ff', '#ffffff'], size: 0.012, shape: 'spark' } as const;
      picture.over(await drifting(size, { ...dust, time: second, wind: [0.03, -0.015] }), 0.8);
      return finish(picture, { bloom: 0.35, grain: 0.007 });
    };
  },
};
