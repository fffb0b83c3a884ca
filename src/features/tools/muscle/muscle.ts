import { postToolDraw } from '../../../net/api/drawing';
import { fetchMuscleTemplates } from '../../../net/api/lists';
import { bodyPart } from '../bodies/body-part';
import { withPersons } from '../engine/photo-needs';
import type { Tool } from '../engine/tool';
import { OptionList } from '../panels/option-list';
import { trackOwn } from '../track';

export const builds = new OptionList(fetchMuscleTemplates);

/** Makes a body stronger. */
export const muscle: Tool = {
  name: 'ai-muscle',
  photo: withPersons,
  part: bodyPart,
  request: ({ template }, { photo = '' }, signal) => postToolDraw({ modelId: template.id, imageKey: photo }, signal),
  adScene: 'muscle',
  pictures: 1,
  hasTouchUp: true,
  uploaded: ['NU_Muscle_uploadpic'],
  applied: ['NU_Muscle_apply'],
  trackChoice: (_, { args }) => trackOwn(['NU_Muscle_clicktemplate'], 'ai-muscle', args),
};
