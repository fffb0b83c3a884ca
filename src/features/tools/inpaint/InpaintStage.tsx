import { useValue } from '../../../common/signals';
import { useTexts } from '../../../l10n/texts';
import { markingBrushesOf } from '../masks/brushes';
import { MaskButton } from '../masks/MaskButton';
import { PaintedPhoto } from '../masks/PaintedPhoto';
import type { ToolViewProps } from '../table';
import { boardsOf, draftOf, paint } from './inpaint';
import { askForWords } from './WordsSheet';

/** The photo, to mark what is to be painted anew. */
export function InpaintStage({ session }: ToolViewProps) {
  const texts = useTexts();
  const brushes = markingBrushesOf(session);
  const isLasso = useValue(brushes.chosen) === 1;
  const board = useValue(boardsOf(session).front);
  const hasJob = useValue(session.jobs.current) !== undefined;
  const isWriting = useValue(session.covered) > 0;
  async function goOn(): Promise<void> {
    const draft = draftOf(session);
    const prompt = (await askForWords(session, draft.value.peek().prompt)) ?? '';
    if (session.signal.aborted) return;
    draft.write({ prompt });
    if (prompt) await paint(session, prompt);
  }
  return (
    <>
      <PaintedPhoto board={board} brushes={brushes} color={isLasso ? '#ff66c3' : '#ffffff'} />
      <MaskButton board={board} label={texts.continueAction} isGone={hasJob || isWriting} onTap={() => void goOn()} />
    </>
  );
}
