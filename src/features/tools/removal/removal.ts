import { TemplateId } from '../../../data/codes';
import { makeDrawModel } from '../../../data/draw-model';
import type { Stroke } from '../../../editor/strokes/stroke';
import { postToolDraw } from '../../../net/api/drawing';
import { maskSize } from '../engine/photo-needs';
import type { EditorSession } from '../engine/session';
import type { Tool, ToolChoice } from '../engine/tool';
import { choiceOf } from '../engine/tool-job';
import { MaskBoards } from '../masks/mask-boards';
import { PaintedMask } from '../masks/painted-mask';
import { trackDrawStart } from '../track';

interface RemovalChoice extends ToolChoice {
  mask: PaintedMask;
}

const template = makeDrawModel({ id: TemplateId.removal, name: 'Removal' });

/** Takes what was painted over out of the photo. */
export const removal: Tool<RemovalChoice> = {
  name: 'removal',
  photo: maskSize,
  chain: { source: 'shown', comparedWith: 'photo' },
  files: ({ mask }) => ({ mask: mask.file }),
  request: (_, { photo = '', mask }, signal) =>
    postToolDraw({ modelId: template.id, imageKey: photo, maskKey: mask }, signal),
  adScene: 'remove',
  pictures: 1,
  hasTouchUp: true,
  uploaded: ['NU_Removal_uploadpic'],
  applied: ['NU_Removal_apply'],
  trackStart: trackDrawStart,
};

export const boardsOf = (session: EditorSession): MaskBoards =>
  session.keep('boards', () => {
    const areDone = (strokes: readonly Stroke[]) =>
      strokes === choiceOf(session.jobs.current.peek(), removal)?.mask.strokes && session.isReady.peek();
    return new MaskBoards(session, { most: 10, areDone });
  });

/** Takes out what is painted over now. */
export function remove(session: EditorSession): void {
  const boards = boardsOf(session);
  const board = boards.front.peek();
  if (boards.isSettled && board.strokes.peek().kept.length)
    session.goOn(removal, { template, mask: new PaintedMask(board, session.folder) });
}
