import { expect, it } from 'vitest';
import type { Face } from '../../base/faces.ts';
import { coloursOf } from '../colours.ts';
import { followDown } from './long-hair.ts';

const [width, height] = [100, 200];
const face = { left: 35, right: 65, top: 30, bottom: 70 } as Face;

type Box = [left: number, top: number, right: number, bottom: number];
const colours = { black: [20, 18, 18], skin: [215, 165, 140], red: [180, 30, 40], white: [235, 235, 235] } as const;

/** Paints boxes over each other, each in a colour and as a part of the body. */
function figure(boxes: [Box, keyof typeof colours, 'hair' | 'skin' | 'clothes'][]) {
  const data = new Uint8ClampedArray(width * height * 3);
  const parts = {
    hair: new Float32Array(width * height),
    skin: new Float32Array(width * height),
    clothes: new Float32Array(width * height),
  };
  for (const [[left, top, right, bottom], colour, own] of boxes)
    for (let y = top; y < bottom; y++)
      for (let x = left; x < right; x++) {
        const at = y * width + x;
        data.set(colours[colour], at * 3);
        for (const [name, part] of Object.entries(parts)) part[at] = name === own ? 1 : 0;
      }
  return { parts, colours: coloursOf({ data, width, height }) };
}

it('follows hair down over a dress, and gives back a sleeve beside the head', () => {
  const { parts, colours } = figure([
    [[10, 72, 90, 200], 'red', 'clothes'],
    [[25, 8, 75, 75], 'black', 'hair'],
    [[35, 30, 65, 72], 'skin', 'skin'],
    [[22, 75, 36, 130], 'black', 'clothes'],
    [[76, 30, 92, 70], 'white', 'hair'],
  ]);
  const { hair, skin, clothes } = parts;
  followDown([hair, skin, clothes], new Float32Array(width * height).fill(1), [face], colours, width);
  const at = (x: number, y: number) => [hair[y * width + x], clothes[y * width + x]];
  expect(at(29, 110)).toEqual([1, 0]);
  expect(at(50, 150)).toEqual([0, 1]);
  expect(at(84, 50)).toEqual([0, 1]);
});
