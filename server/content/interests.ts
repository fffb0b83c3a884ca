import { TemplateId } from '../../src/data/codes.ts';
import { blurHash, mediaPath } from './media.ts';

/** What the label of an interest says that it is. */
const Kind = { filter: 0, editor: 2, video: 3 } as const;

const interest = (id: number, title: string, type: number, cover: string) => ({
  model_id: id,
  title,
  type,
  cover: mediaPath(`interests/${cover}`),
  cover_blur_hash: blurHash(`interests/${cover.replace('.mp4', '.webp')}`),
});

/** What a new user may want to try first. */
export const interests = [
  interest(102, 'Walk through neon rain', Kind.filter, 'neon-walk.webp'),
  interest(TemplateId.livePhoto, 'Make a photo come alive', Kind.video, 'alive.mp4'),
  interest(TemplateId.hair, 'Try a new hair color', Kind.editor, 'new-hair.webp'),
  interest(123, 'Step into a toy world', Kind.filter, 'toy-figure.webp'),
  interest(307, 'Bring two people closer', Kind.video, 'two-closer.mp4'),
  interest(755, 'Mend an old photo', Kind.editor, 'mended.webp'),
];
