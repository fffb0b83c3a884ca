import { expect, it } from 'vitest';
import { lightness, middleOf } from '../base/planes.ts';
import { charcoal } from './charcoal.ts';

it('draws a dark photo from black to the white of its paper', async () => {
  const size = { width: 240, height: 240 };
  const count = size.width * size.height;
  const data = new Uint8ClampedArray(count * 3);
  for (let at = 0; at < count; at++) data.fill(at % size.width < 120 ? 12 : 125, at * 3, at * 3 + 3);
  const none = new Float32Array(count);
  const people = {
    photo: { ...size, data },
    mask: new Float32Array(count).fill(1),
    faces: [],
    marks: { hair: none, skin: none },
  };
  const drawn = await charcoal(people, { paper: '#ffffff', coal: '#000000' });
  const lightOf = (column: number) =>
    middleOf(Array.from({ length: 60 }, (_, row) => lightness(drawn.data, ((row + 90) * drawn.width + column) * 3)));
  expect(lightOf(80)).toBeLessThan(50);
  expect(lightOf(160)).toBeGreaterThan(215);
});
