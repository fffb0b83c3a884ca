import { ModelType } from '../../src/data/codes.ts';
import { type PortraitTemplate, portraitSets } from '../pictures/portraits/sets.ts';
import type { Listed } from './listed.ts';
import { blurHash, mediaPath } from './media.ts';
import { photoStyles } from './photo-styles.ts';
import { specialStyles } from './special-styles.ts';

/** Whoever has no selfie at hand can try everything with them. They are drawn, and so are the covers of all sets. */
export const demoPeople = [
  { id: 'demo-lia', gender: 'female' },
  { id: 'demo-sam', gender: 'male' },
].map((person) => ({ ...person, selfies: [0, 1, 2].map((mood) => `people/${person.id.slice(5)}-${mood}.webp`) }));

const styles = [...photoStyles, ...specialStyles];

/** A portrait has the name of its place or its look. */
function nameOf(portrait: PortraitTemplate): string {
  if (portrait.name) return portrait.name;
  return (
    styles.find(({ template }) => 'look' in portrait && template.model_id === portrait.look)?.template.model_name ?? ''
  );
}

function templateOf(portrait: PortraitTemplate): Listed['template'] {
  const { id, sex } = portrait;
  const file = `covers/portraits/${id}.webp`;
  return {
    model_id: id,
    model_name: nameOf(portrait),
    content_type: 0,
    model_type: ModelType.aiPhotoGroup,
    cover_width_height_ratio: '2:3',
    cover_image_series: [{ gen_image: mediaPath(file), gen_image_blur_hash: blurHash(file) }],
    ...(sex && { sex }),
  };
}

/** Each is a section of home and a page of its own; the user gets one portrait for each of its templates. */
export const portraitGroups = portraitSets.map(({ name, templates }) => ({
  name,
  templates: templates.map(templateOf),
}));
