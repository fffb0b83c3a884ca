import { TemplateId } from '../../../data/codes';
import { type DrawModel, makeDrawModel } from '../../../data/draw-model';
import { type HighResType, requestHighResPhoto } from '../../../net/api/drawing';
import { track } from '../../../tracking/events';
import { usualSize } from '../engine/photo-needs';
import type { Tool, ToolChoice } from '../engine/tool';
import { trackDrawClick, trackDrawStart } from '../track';

interface EnhancerChoice extends ToolChoice {
  style: HighResType;
}

const template: DrawModel = makeDrawModel({ id: TemplateId.enhancer, name: 'Enhancer' });

/** What the user chooses with a style. */
export const inStyle = (style: HighResType): EnhancerChoice => ({ template, style });

/** Draws the whole photo again, larger and sharper. */
export const enhancer: Tool<EnhancerChoice> = {
  name: 'enhancer',
  photo: usualSize,
  request: ({ style }, { photo = '' }, signal) => requestHighResPhoto(photo, style, signal),
  adScene: 'enhance',
  pictures: 1,
  uploaded: ['NU_EH_uploadpic', 'AInewuser_EH_uploadpic', 'EH_uploadpic', 'AInewuser_EH_actionpage', 'EH_actionpage'],
  trackChoice({ style }, { args }) {
    track('AIDAUuser_photoenhancer_switchstyle');
    trackDrawClick(template.id, args);
    track('NU_EH_drawclick', { EH_type: style === 1 ? 'Anime' : 'Realistic' });
  },
  trackStart({ style }) {
    track('AInewuser_EH_drawstart');
    track('EH_drawstart');
    track('AIDAUuser_photoenhancer_drawclick', { style: String(style) });
    trackDrawStart();
  },
};
