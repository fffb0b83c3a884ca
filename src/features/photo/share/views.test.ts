import { expect, test } from 'vitest';
import { ModelType } from '../../../data/codes';
import { makeDrawModel } from '../../../data/draw-model';
import { shareTargetsOf, shareViewsOf } from './views';

const photo = { width: 768, height: 1024 };

test.each([
  ['a usual one', {}, photo, ['video', 'compare', 'original', 'decorate']],
  ['one of another shape', {}, { width: 820, height: 1024 }, ['video', 'original', 'decorate']],
  ['one that lies while the photo stands', {}, { width: 1024, height: 768 }, ['original', 'decorate']],
  ['one of a fixed size', { isFixedSize: true }, photo, ['compare', 'original', 'decorate']],
  ['one that is drawn from a face', { modelType: ModelType.aiPhoto }, photo, ['compare', 'original', 'decorate']],
])('the forms of a picture: %s', (_, template, picture, expected) => {
  expect(shareViewsOf(makeDrawModel(template), photo, picture)).toEqual(expected);
});

test.each([
  ['video', 'group', ['save', 'tiktok']],
  ['compare', 'group', ['copy']],
  ['compare', 'diylab', ['save']],
  ['original', 'couple', ['save']],
] as const)('where the %s of a %s can go', (view, kind, first) => {
  expect(shareTargetsOf(view, kind)).toEqual([...first, 'instagram', 'facebook', 'whatsapp', 'more']);
});
