import { expect, it } from 'vitest';
import { onFilm } from '../../art/kit/finish.ts';
import type { Face } from '../base/faces.ts';
import { type Light, relit } from './light.ts';

const size = { width: 64, height: 64 };
const face: Face = { score: 1, points: [], roll: 0, left: 16, right: 48, top: 8, bottom: 48 };
const lamp: Light = { key: [1, 1, 1], from: [0.5, -0.4, 0.7], around: [0.4, 0.4, 0.4] };

it.each([
  ['dark', [96, 62, 46]],
  ['brown', [160, 112, 86]],
  ['pale', [222, 178, 154]],
])('leaves %s skin its own colour and light', (_, skin) => {
  const data = Uint8ClampedArray.from({ length: 64 * 64 * 3 }, (_, at) => skin[at % 3] as number);
  const made = relit({ photo: { ...size, data }, mask: new Float32Array(64 * 64).fill(1), faces: [face] }, lamp);
  const shown = [...made.data.subarray((26 * 64 + 32) * 4, (26 * 64 + 32) * 4 + 3)].map(
    (value) => 255 * onFilm(value) ** (1 / 2.2),
  );
  for (const [part, value] of shown.entries()) expect(Math.abs(value - (skin[part] as number))).toBeLessThan(14);
});
