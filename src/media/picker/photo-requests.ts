import { ModelType, TemplateId, videoContentType } from '../../data/codes';
import type { DrawModel } from '../../data/draw-model';
import { imageToVideoKind } from '../../data/image-to-video';
import type { PhotoRequest } from './photo-picker';
import { anySize, halfBodySize, restorationSize, withBody, withFace } from './preparations';
import { samples } from './samples';

type Offer = Pick<PhotoRequest, 'preparation' | 'samples'>;

const usual: Offer = { preparation: anySize, samples: samples.portrait };

/** What the picker offers and demands for a template; the first row that fits holds. */
const offers: readonly [isFor: (template: DrawModel) => boolean, offer: Offer, alwaysOne?: 'alwaysOne'][] = [
  [isOf(ModelType.freeCrop), { preparation: anySize, samples: samples.group }],
  [isOf(ModelType.muscle, TemplateId.muscle), { preparation: withBody('ai-muscle'), samples: samples.muscle }],
  [isOf(ModelType.hair, TemplateId.hair), { preparation: withBody('ai-hair'), samples: samples.hair }],
  [isOf(ModelType.makeup, TemplateId.makeup), { preparation: withFace, samples: samples.makeup }],
  [isOf(undefined, TemplateId.magicBrush), { preparation: anySize, samples: samples.magicBrush }],
  [isOf(undefined, TemplateId.enhancer), { preparation: restorationSize, samples: samples.restoration }, 'alwaysOne'],
  [isOf(undefined, TemplateId.removal), { preparation: anySize, samples: samples.removal }],
  [isOf(ModelType.dressUp, TemplateId.dressUp), { preparation: halfBodySize, samples: samples.halfBody }, 'alwaysOne'],
  [
    (template) => template.type === videoContentType && imageToVideoKind(template) === 'fullBody',
    { preparation: anySize, samples: samples.standing },
  ],
];

function isOf(modelType: number | undefined, id?: number): (template: DrawModel) => boolean {
  return (template) => template.id === id || template.modelType === modelType;
}

/** What to ask the user for. With `single` it is one photo, also for a template that makes something of two. */
export function photoRequestFor(template: DrawModel | undefined, single = false): PhotoRequest {
  if (!template) return { ...usual, count: 1 };
  const [, offer, alwaysOne] = offers.find(([isFor]) => isFor(template)) ?? [undefined, usual];
  const isOfTwo = imageToVideoKind(template) === 'couple';
  const isPair = !single && !alwaysOne && (isOfTwo || template.modelType === ModelType.couple);
  return {
    ...offer,
    demos: template.demoImages,
    count: isPair ? 2 : 1,
    ...(isPair && { pair: isOfTwo && template.type === videoContentType ? 'halfBody' : 'couple' }),
  };
}
