import { postToolDraw } from '../../../net/api/drawing';
import { fetchHairTemplates } from '../../../net/api/lists';
import { withPersons } from '../engine/photo-needs';
import type { Tool } from '../engine/tool';
import { OptionList } from '../panels/option-list';
import { trackDrawStart, trackOwn } from '../track';

export const hairStyles = new OptionList(fetchHairTemplates);

export const hair: Tool = {
  name: 'ai-hair',
  photo: withPersons,
  request: ({ template }, { photo = '' }, signal) => postToolDraw({ modelId: template.id, imageKey: photo }, signal),
  pictures: 1,
  uploaded: ['NU_Hair_uploadpic'],
  applied: ['NU_Hair_apply'],
  trackChoice: (_, { args }) => trackOwn(['NU_Hair_clicktemplate'], 'ai-hair', args),
  trackStart: trackDrawStart,
};
