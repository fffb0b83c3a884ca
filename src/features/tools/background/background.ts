import { TemplateId } from '../../../data/codes';
import { makeDrawModel } from '../../../data/draw-model';
import { promptArg } from '../../../navigation/page-args';
import { postToolDraw } from '../../../net/api/drawing';
import { Draft } from '../engine/draft';
import { usualSize } from '../engine/photo-needs';
import type { EditorSession } from '../engine/session';
import type { Tool } from '../engine/tool';
import type { WordsChoice } from '../send-words';
import { trackDrawStart } from '../track';

const template = makeDrawModel({ id: TemplateId.background, name: 'Background' });

/** Puts another place behind the person in the photo. */
export const background: Tool<WordsChoice> = {
  name: 'background',
  photo: usualSize,
  chain: { source: 'photo', comparedWith: 'photo' },
  request: ({ prompt }, { photo = '' }, signal) =>
    postToolDraw({ modelId: template.id, imageKey: photo, prompt }, signal),
  pictures: 1,
  uploaded: ['NU_BG_uploadpic'],
  applied: ['NU_BG_apply'],
  trackStart: trackDrawStart,
};

export const draftOf = (session: EditorSession): Draft<WordsChoice> =>
  session.keep('draft', () => {
    const { args, handedOn } = session;
    const first = (handedOn as WordsChoice | undefined)?.prompt ?? args.get(promptArg);
    return new Draft(session.jobs, { template, prompt: '' }, first ? { template, prompt: first } : undefined);
  });
