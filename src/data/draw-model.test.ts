import { expect, test } from 'vitest';
import { describeDrawModel, drawModel, makeDrawModel, parseAspectRatio, ratioText } from './draw-model';
import { featureAreaOf } from './feature-area';

const pair = { gen_image: 'after', gen_image_blur_hash: '#after', original_image: 'before' };

test.each([
  ['16:9', 16 / 9],
  ['16x9', 16 / 9],
  [' 1.5 : 1 ', 1.5],
  ['', 4 / 3],
])('the ratio "%s" is %f', (text, ratio) => {
  expect(parseAspectRatio(text)).toBeCloseTo(ratio, 12);
});

test.each(['16X9', '16:9:1', 'abc', 'a:b', '1:', 1.5, null])('%j is no ratio', (value) => {
  expect(() => parseAspectRatio(value)).toThrow('ratio format error');
  expect(drawModel.read({ rec_image_ratio: value }).recImageRatio).toBeUndefined();
});

test.each([
  [1, '1:1'],
  [0.75, '3:4'],
  [0, '0:1'],
  [9 / 16, '14:25'],
  [1 / 0, '1:1'],
])('the ratio %f is written as %s', (ratio, text) => {
  expect(ratioText(ratio)).toBe(text);
});

test('what is left out has its usual value, and an unknown gender is male', () => {
  expect(drawModel.read({ sex: 'cat' })).toMatchObject({ id: 0, name: '', generateCount: 1, ratio: 1, sex: 'male' });
});

test('without a picture of its own, a template shows its first pair, and nothing of what it had', () => {
  const template = drawModel.read({
    original_image_url: 'old',
    original_image_blur_hash: '#old',
    cover_image_series: [pair],
  });
  expect(template).toMatchObject({ originalUrl: 'before', originalBlurHash: undefined, compositeUrl: 'after' });
  const own = drawModel.read({ gen_image_url: 'own', original_image_url: 'old', cover_image_series: [pair] });
  expect(own).toMatchObject({ originalUrl: 'old', compositeUrl: 'own' });
});

test.each([
  [{ cover_image_series: [{ gen_image: 'after' }] }, 'cover_image_series[0].gen_image_blur_hash'],
  [{ support_sizes: [{ width: 1, height: '2' }] }, 'support_sizes[0].height'],
  [{ cover_width_height_ratio: 0.75 }, 'cover_width_height_ratio'],
  [{ demo_images: ['a', 1] }, 'demo_images[1]'],
])('fails as a whole for %j', (value, field) => {
  expect(() => drawModel.read(value)).toThrow(field);
});

test('names its fields in a log line', () => {
  const line = describeDrawModel(drawModel.read({ model_id: 7, sex: 'female', cover_image_series: [pair] }));
  expect(line).toMatch(
    /^DrawModel\{id: 7, name: , type: 0, modelType: 0, .*, videoCompareUrl: null, logoImageUrl: null,/,
  );
  expect(line).toMatch(/ sex: Gender\.female, .* ratio: 1\.0, .* generateCount: 1\}$/);
  expect(line).toContain('coverImageSeries: [CoverImageSeries{originalUrl: before, compositeUrl: after,');
});

test.each([
  [{ type: 2, modelType: 6 }, 'AI VIDEO'],
  [{ modelType: 6 }, 'AI PHOTO'],
  [{ modelType: 8 }, 'AI PHOTO'],
  [{ modelType: 7 }, 'AI EDITOR'],
  [{ id: 30004 }, 'AI EDITOR'],
  [{ id: 30006 }, 'AI FILTER'],
])('a template with %j belongs to %s', (fields, area) => {
  expect(featureAreaOf(makeDrawModel(fields))).toBe(area);
});
