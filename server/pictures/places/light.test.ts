import { expect, it } from 'vitest';
import type { Face } from '../base/faces.ts';
import { type Light, relit } from './light.ts';

const size = { width: 64, height: 64 };
const evening: Light = { key: [1.24, 0.96, 0.62], from: [0.7, -0.45, 0.55], around: [0.48, 0.41, 0.31] };
const face: Face = { score: 1, points: [], roll: 0, left: 24, right: 40, top: 0, bottom: 20 };

it('leaves a pullover blue at sunset, also the sleeve on which more light falls', () => {
  const data = Uint8ClampedArray.from({ length: 64 * 64 * 3 }, (_, at) => {
    const isSleeve = Math.floor(at / 3) % 64 > 44;
    return (isSleeve ? [185, 208, 215] : [144, 185, 200])[at % 3] as number;
  });
  const people = { photo: { ...size, data }, mask: new Float32Array(64 * 64).fill(1), faces: [face] };
  const made = relit(people, evening);
  for (const x of [20, 54]) {
    const [red = 0, , blue = 0] = made.data.subarray((40 * 64 + x) * 4);
    expect(blue).toBeGreaterThan(red);
  }
});
