import { expect, test } from 'vitest';
import { rect } from '../../../tests/rect';
import { expandRectInImage } from './room';

const photo = { width: 1000, height: 1000 };

test.each([
  ['a square around it', rect(250, 260, 350, 340), [], rect(220, 220, 380, 380)],
  ['what the photo has of it', rect(0, 10, 100, 90), [], rect(0, 0, 130, 130)],
  [
    'what lies before someone at its side',
    rect(250, 260, 350, 340),
    [rect(360, 200, 460, 400)],
    rect(220, 220, 360, 380),
  ],
  ['what lies below someone above', rect(250, 260, 350, 340), [rect(200, 150, 400, 240)], rect(220, 240, 380, 380)],
  [
    'the whole face, also behind another one',
    rect(250, 260, 350, 340),
    [rect(330, 200, 460, 400)],
    rect(220, 220, 350, 380),
  ],
  ['all of it beside someone far off', rect(250, 260, 350, 340), [rect(700, 700, 800, 800)], rect(220, 220, 380, 380)],
])('the room of a face is %s', (_, face, others, room) => {
  expect(expandRectInImage(face, others, 1.6, photo)).toEqual(room);
});
