import { useTexts } from '../../../l10n/texts';
import { MaskPanel } from '../masks/MaskPanel';
import type { ToolViewProps } from '../table';
import { boardsOf } from './removal';

export function RemovalPanel({ session }: ToolViewProps) {
  const texts = useTexts();
  return <MaskPanel session={session} title={texts.removeObjectsTool} boards={boardsOf(session)} />;
}
