import { useTexts } from '../../../l10n/texts';
import { TemplatePanel } from '../panels/TemplatePanel';
import type { ToolViewProps } from '../table';
import { builds, muscle } from './muscle';

export function MusclePanel({ session }: ToolViewProps) {
  const texts = useTexts();
  return <TemplatePanel session={session} tool={muscle} title={texts.aiMuscle} looks={builds} />;
}
