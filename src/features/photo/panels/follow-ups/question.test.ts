import { expect, test } from 'vitest';
import { makeDrawModel } from '../../../../data/draw-model';
import { questionOf } from './question';

test.each([
  ['an ordinary style', {}, 'settings'],
  ['one that the user describes', { supportCustom: true }, 'prompt'],
  ['one that is drawn from a stored face', { modelType: 6 }, 'none'],
  ['the magic brush', { id: 30001 }, 'painting'],
  ['the lab', { modelType: 5 }, 'lab'],
])('%s', (_, template, question) => {
  expect(questionOf(makeDrawModel(template), true)).toBe(question);
});

test('a template without choices is drawn at once', () => {
  expect(questionOf(makeDrawModel({ supportCustom: true }), false)).toBe('none');
});
