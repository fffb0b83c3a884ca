import { expect, it } from 'vitest';
import { drawnMask } from '../base/photo.ts';
import { withoutScratches } from './scratches.ts';

it('takes out a scratch as faint as the grain, and leaves a ribbon', async () => {
  const size = { width: 400, height: 300 };
  const stroke = (x: number, width: number) =>
    drawnMask(`<path d="M${x} 0L${x + 60} 300" stroke="#000" stroke-width="${width}"/>`, size);
  const [scratch, ribbon] = [await stroke(60, 1.5), await stroke(260, 14)];
  const lightOf = (at: number) => 100 + ((at * 7919) % 7) + 14 * (scratch[at] as number) + 80 * (ribbon[at] as number);
  const data = Uint8ClampedArray.from({ length: scratch.length * 3 }, (_, at) => lightOf(Math.floor(at / 3)));
  const made = withoutScratches({ ...size, data });
  const meanOn = (mask: Float32Array) => {
    const on = [...mask.keys()].filter((at) => (mask[at] as number) > 0.9);
    return on.reduce((sum, at) => sum + (made.data[at * 3] as number), 0) / on.length;
  };
  expect(meanOn(scratch)).toBeLessThan(106);
  expect(meanOn(ribbon)).toBeGreaterThan(170);
});

it('leaves stripes of cloth, which lie side by side', async () => {
  const size = { width: 400, height: 300 };
  const lines = Array.from({ length: 8 }, (_, at) => `M${60 + at * 14} 0l30 300`).join('');
  const stripes = await drawnMask(`<path d="${lines}" stroke="#000" stroke-width="1.5"/>`, size);
  const data = Uint8ClampedArray.from({ length: stripes.length * 3 }, (_, at) => {
    const pixel = Math.floor(at / 3);
    return 100 + ((pixel * 7919) % 7) + 60 * (stripes[pixel] as number);
  });
  const made = withoutScratches({ ...size, data });
  const lost = [...stripes.keys()].filter((at) => (stripes[at] as number) > 0.9 && (made.data[at * 3] as number) < 140);
  expect(lost.length).toBe(0);
});
