import { expect, test } from 'vitest';
import { ModelType, videoContentType } from '../../data/codes';
import { type DrawModel, makeDrawModel } from '../../data/draw-model';
import { comparisonOf, coverOf, stillCoverOf } from './cover';

const byGender = { modelType: ModelType.aiPhoto, manImage: 'man', manImageBlurHash: 'M', compositeUrl: 'plain' };

test.each<[string, Partial<DrawModel>, object]>([
  ['its own picture', { compositeUrl: 'a', compositeBlurHash: 'A' }, { picture: 'a', blurHash: 'A' }],
  ['nothing when it has nothing', {}, {}],
  [
    'the picture for its gender',
    { ...byGender, sex: 'female', femaleImage: 'woman' },
    { picture: 'woman', blurHash: 'M' },
  ],
  ['the other gender when there is only that', { ...byGender, sex: 'female' }, { picture: 'man', blurHash: 'M' }],
  [
    'a clip over its still',
    { type: videoContentType, videoUrl: 'c.mp4?v=2', videoCoverUrl: 'still', videoCoverBlurHash: 'S' },
    { clip: 'c.mp4?v=2', picture: 'still', blurHash: 'S' },
  ],
  [
    'the picture of a video template without a clip',
    { type: videoContentType, videoUrl: 'c.webp' },
    { picture: 'c.webp' },
  ],
  [
    'a cover clip before anything else',
    { compositeUrl: 'a', coverVideo: 'b.mp4', coverVideoThumb: 'thumb' },
    { clip: 'b.mp4', picture: 'thumb' },
  ],
])('a card shows %s', (_, given, expected) => {
  expect(coverOf(makeDrawModel(given))).toEqual(expected);
});

test('a list of more styles has pictures of its own', () => {
  const template = makeDrawModel({ compositeUrl: 'a', moreStyleImage: 'more' });
  expect(stillCoverOf(template, { prefersMoreStyle: true }).picture).toBe('more');
  expect(stillCoverOf({ ...template, moreStyleImage: '' }, { prefersMoreStyle: true }).picture).toBe('a');
});

const special = { compositeUrl: 'a', recommendationImage: 'r.mp4', searchPageCoverImage: 's' };

test.each([
  ['recommendation', special, { clip: 'r.mp4' }],
  ['recommendation', { ...special, coverVideo: 'b.mp4' }, { clip: 'r.mp4' }],
  ['recommendation', { compositeUrl: 'a' }, { picture: 'a' }],
  ['search', special, { picture: 's' }],
  ['search', { ...special, coverVideo: 'b.mp4' }, { clip: 'b.mp4' }],
  ['search', { compositeUrl: 'a', searchPageCoverImage: '' }, { picture: 'a' }],
] as const)('the cover for a %s of %o is %o', (place, given, expected) => {
  expect(coverOf(makeDrawModel(given), place)).toEqual(expected);
});

test.each([
  [{ originalUrl: 'a', compositeUrl: 'b' }, 'a'],
  [{ originalUrl: 'a' }, undefined],
  [{ originalUrl: 'a', compositeUrl: 'b', coverVideo: 'c.mp4' }, undefined],
  [{ originalUrl: 'a', compositeUrl: 'b', type: videoContentType }, undefined],
])('a template with %o is compared with %s', (given, before) => {
  expect(comparisonOf(makeDrawModel(given))?.before).toBe(before);
});
