import { expect, test } from 'vitest';
import { ModelType, TemplateId, videoContentType } from '../../data/codes';
import { type DrawModel, makeDrawModel } from '../../data/draw-model';
import { photoRequestFor } from './photo-requests';
import { anySize, halfBodySize, restorationSize, withFace } from './preparations';
import { samples } from './samples';

const usual = { preparation: anySize, samples: samples.portrait, count: 1 };
const pairVideo = { type: videoContentType, inputElement: 1 };

test.each<[string, Partial<DrawModel> | undefined, object]>([
  ['nothing', undefined, usual],
  ['a style', {}, usual],
  ['a group shot', { modelType: ModelType.freeCrop }, { ...usual, samples: samples.group }],
  ['a couple', { modelType: ModelType.couple }, { ...usual, count: 2, pair: 'couple' }],
  ['a video of two persons', pairVideo, { ...usual, count: 2, pair: 'halfBody' }],
  ['a video of a couple', { ...pairVideo, modelType: ModelType.couple }, { ...usual, count: 2, pair: 'halfBody' }],
  ['a video of a whole person', { type: videoContentType, elementSpec: 2 }, { ...usual, samples: samples.standing }],
  ['makeup', { id: TemplateId.makeup }, { preparation: withFace, samples: samples.makeup, count: 1 }],
  [
    'restoring, which never takes two',
    { id: TemplateId.enhancer, inputElement: 1 },
    { preparation: restorationSize, samples: samples.restoration, count: 1 },
  ],
  ['dressing up', { modelType: ModelType.dressUp }, { preparation: halfBodySize, samples: samples.halfBody, count: 1 }],
])('for %s', (_, template, expected) => {
  expect(photoRequestFor(template && makeDrawModel(template))).toEqual(expected);
});

test('one photo of a couple at a time', () => {
  const template = makeDrawModel({ modelType: ModelType.couple });
  expect(photoRequestFor(template, true)).toMatchObject({ count: 1 });
});
