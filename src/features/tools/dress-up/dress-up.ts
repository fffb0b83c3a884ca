import { ModelType, TemplateId } from '../../../data/codes';
import { makeDrawModel } from '../../../data/draw-model';
import { postToolDraw } from '../../../net/api/drawing';
import { fetchDressUpTemplates } from '../../../net/api/lists';
import type { Path } from '../../../platform/files';
import { track } from '../../../tracking/events';
import { usualSize } from '../engine/photo-needs';
import type { Tool, ToolChoice } from '../engine/tool';
import { OptionList } from '../panels/option-list';
import { trackDrawClick, trackDrawStart, trackOwn } from '../track';

interface DressUpChoice extends ToolChoice {
  /** A photo of the user's own garment. */
  garment?: Path | undefined;
}

/** Stands for a garment of the user's own. */
export const ownGarment = makeDrawModel({
  id: TemplateId.dressUp,
  name: 'Custom',
  modelType: ModelType.dressUp,
  moreStyleImage: 'assets/images/img_dress_up_custom.webp',
});

export const garments = new OptionList(async () => [ownGarment, ...(await fetchDressUpTemplates())]);

/** Puts something else on the person in the photo. */
export const dressUp: Tool<DressUpChoice> = {
  name: 'dress-up',
  photo: usualSize,
  files: ({ garment }) => ({ garment }),
  request: ({ template }, { photo = '', garment }, signal) =>
    postToolDraw({ modelId: template.id, imageKey: photo, clothKey: garment }, signal),
  pictures: 1,
  uploaded: ['NU_dressup_uploadpic', 'AInewuser_dressup_actionpage', 'dressup_uploadpic', 'dressup_actionpage'],
  applied: ['NU_dressup_apply', 'AInewuser_dressup_apply', 'dressup_apply'],
  trackChoice({ template, garment }, { args, isFirst }) {
    if (garment === undefined) {
      const first = ['NU_dressup_clicktemplate', 'AInewuser_dressup_clicktemplate', 'dressup_clicktemplate'] as const;
      const next = ['AInewuser_dressup_clicktemplate_x2', 'dressup_clicktemplate_x2'] as const;
      trackOwn(isFirst ? first : next, 'dress-up', args);
    }
    trackDrawClick(template.id, args);
  },
  trackStart() {
    track('dressup_drawstart');
    trackDrawStart();
  },
};
