import { dismissAllToasts } from '../../ui/toasts';
import { checkPromptBlockedWords } from '../jobs';
import type { Draft } from './engine/draft';
import type { EditorSession } from './engine/session';
import type { Tool, ToolChoice } from './engine/tool';

/** What the user asks for in words. */
export interface WordsChoice extends ToolChoice {
  prompt: string;
}

/** Makes the next step of what was written, unless some of its words are refused. */
export async function sendWords<Choice extends WordsChoice>(
  session: EditorSession,
  tool: Tool<Choice>,
  draft: Draft<Choice>,
): Promise<void> {
  const written = draft.value.peek();
  const prompt = written.prompt.trim();
  if (!session.isFree() || !(await checkPromptBlockedWords(prompt))) return;
  // The user may have left the tool, or written on.
  if (session.signal.aborted || session.tool.peek()?.name !== tool.name || draft.value.peek() !== written) return;
  dismissAllToasts();
  draft.take();
  session.goOn(tool, { ...written, prompt });
}
