import { expect, it } from 'vitest';
import { writingIn } from './writing.ts';

/** What is to be written, where and in which colour, and what else is wanted. */
function written(sentence: string): string | undefined {
  const found = writingIn(sentence);
  if (!found) return undefined;
  const { text, spot, color } = found.writing;
  return [text, spot, color, found.rest && `+ ${found.rest}`].filter(Boolean).join(' | ');
}

it.each([
  ['write Happy Birthday on it', 'Happy Birthday'],
  ['Add "Summer 2026" at the bottom in red', 'Summer 2026 | bottom | red'],
  ['write at the top in big red letters I love you', 'I love you | top | red'],
  ['write Dinner for you and me at the top', 'Dinner for you and me | top'],
  ["write It's a boy in blue", "It's a boy | blue"],
  ['put a hat on me and write Merry Christmas, Anna!', 'Merry Christmas, Anna! | + put a hat on me'],
  ['write Ana and Tom on it and make it brighter', 'Ana and Tom | + make it brighter'],
  ['put me on a beach with the text Summer', 'Summer | + put me on a beach'],
  ['Schreibe Ich liebe dich unten rein', 'Ich liebe dich | bottom'],
  ['ponle un texto que diga Te quiero abajo', 'Te quiero | bottom'],
  ['écris Joyeux anniversaire en haut', 'Joyeux anniversaire | top'],
  ['escreva Feliz aniversário em cima', 'Feliz aniversário | top'],
  ['写真の上に赤い文字で誕生日おめでとうと書いて', '誕生日おめでとう | top | red'],
  ['사진 아래에 사랑해라고 적어줘', '사랑해 | bottom'],
  ['在图片下方写我爱你', '我爱你 | bottom'],
  ['เขียนว่ารักแม่ที่ด้านล่าง', 'รักแม่ | bottom'],
  ['write my name on it', ''],
])('"%s" writes "%s"', (sentence, expected) => expect(written(sentence)).toBe(expected));

it.each([
  'change the background to "beach"',
  '写真を明るくして',
  '来个特写',
  '写实风格',
  '모자 써줘',
  'make the wall blue',
])('"%s" writes nothing', (sentence) => expect(written(sentence)).toBeUndefined());
