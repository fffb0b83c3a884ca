import { postToolDraw } from '../../../net/api/drawing';
import { fetchMakeupTemplates } from '../../../net/api/lists';
import { withFaces } from '../engine/photo-needs';
import type { Tool, ToolChoice } from '../engine/tool';
import { facePart } from '../faces/face-part';
import { OptionList } from '../panels/option-list';
import { trackOwn } from '../track';

export const strengths = ['low', 'middle', 'high'] as const;

interface MakeupChoice extends ToolChoice {
  strength: (typeof strengths)[number];
}

export const makeupLooks = new OptionList(fetchMakeupTemplates);

/** Paints one face. */
export const makeup: Tool<MakeupChoice> = {
  name: 'makeup',
  photo: withFaces,
  part: facePart(0),
  request: ({ template, strength }, { photo = '' }, signal) =>
    postToolDraw({ modelId: template.id, imageKey: photo, makeupStrength: strength }, signal),
  adScene: 'makeup',
  pictures: 1,
  uploaded: ['NU_Makeup_uploadpic'],
  applied: ['NU_Makeup_apply'],
  trackChoice: (_, { args }) => trackOwn(['NU_Makeup_clicktemplate'], 'makeup', args),
};
