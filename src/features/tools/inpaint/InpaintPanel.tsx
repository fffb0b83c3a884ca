import { useValue } from '../../../common/signals';
import { useTexts } from '../../../l10n/texts';
import { MaskPanel } from '../masks/MaskPanel';
import { PanelFrame } from '../panels/PanelFrame';
import type { ToolViewProps } from '../table';
import { boardsOf } from './inpaint';

/** The brushes, until there are pictures. */
export function InpaintPanel({ session }: ToolViewProps) {
  const texts = useTexts();
  const hasJob = useValue(session.jobs.current) !== undefined;
  if (hasJob) return <PanelFrame session={session} title={texts.inpaint} height={72} />;
  return <MaskPanel session={session} title={texts.inpaint} boards={boardsOf(session)} />;
}
