import { expect, it } from 'vitest';
import { readPaint } from './paint.ts';

/** All that is wanted, as one line. */
function wanted(sentence: string): string {
  const { things, color, material, isElsewhere } = readPaint(sentence);
  const added = things.map((thing) =>
    [thing.count > 1 && thing.count, thing.color, thing.name].filter(Boolean).join(' '),
  );
  return [...added, !things.length && color, material, isElsewhere && 'elsewhere'].filter(Boolean).join(', ');
}

it.each([
  ['make the sky pink', 'pink'],
  ['a blue hat', 'blue hat'],
  ['ein blauer Hut', 'blue hat'],
  ['un chapeau bleu', 'blue hat'],
  ['un sombrero azul', 'blue hat'],
  ['um chapéu azul', 'blue hat'],
  ['蓝色的帽子', 'blue hat'],
  ['藍色的帽子', 'blue hat'],
  ['青い帽子', 'blue hat'],
  ['파란 모자', 'blue hat'],
  ['หมวกสีน้ำเงิน', 'blue hat'],
  ['gold stars and two pink hearts', '3 gold star, 2 pink heart'],
  ['the moon', 'moon'],
  ['fire', 'fire'],
  ['green wool', 'green, wool'],
  ['snow', 'snow, elsewhere'],
  ['the sea at night', 'elsewhere'],
  ['rosa', 'pink'],
  ['hm', ''],
])('"%s" wants %s', (sentence, expected) => expect(wanted(sentence)).toBe(expected));
