import { makeDrawModel } from '../../../data/draw-model';
import { postInpaint } from '../../../net/api/drawing';
import { checkPromptBlockedWords } from '../../jobs';
import { Draft } from '../engine/draft';
import { maskSize } from '../engine/photo-needs';
import type { EditorSession } from '../engine/session';
import type { Tool } from '../engine/tool';
import { MaskBoards } from '../masks/mask-boards';
import { PaintedMask } from '../masks/painted-mask';
import type { WordsChoice } from '../send-words';

interface InpaintChoice extends WordsChoice {
  mask: PaintedMask;
}

const template = makeDrawModel({ name: 'Inpaint' });

/** Paints a part of the photo anew, as the user says. */
export const inpaint: Tool<InpaintChoice> = {
  name: 'inpaint',
  photo: maskSize,
  files: ({ mask }) => ({ mask: mask.file }),
  request: ({ prompt }, { photo = '', mask = '' }, signal) => postInpaint(photo, mask, prompt, signal),
  isPrepared: true,
  adScene: 'inpaint',
  pictures: 4,
};

export const boardsOf = (session: EditorSession): MaskBoards =>
  session.keep('boards', () => new MaskBoards(session, { most: 3 }));

export const draftOf = (session: EditorSession): Draft<WordsChoice> =>
  session.keep('draft', () => new Draft<WordsChoice>(session.jobs, { template, prompt: '' }));

/** Paints what is marked now, unless some of the words are refused. */
export async function paint(session: EditorSession, prompt: string): Promise<void> {
  const board = boardsOf(session).front.peek();
  if (!(await checkPromptBlockedWords(prompt)) || session.signal.aborted || session.tool.peek()?.name !== 'inpaint')
    return;
  draftOf(session).take();
  session.choose(inpaint, { template, prompt, mask: new PaintedMask(board, session.folder) });
}
