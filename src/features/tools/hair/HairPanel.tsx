import { useTexts } from '../../../l10n/texts';
import { TemplatePanel } from '../panels/TemplatePanel';
import type { ToolViewProps } from '../table';
import { hair, hairStyles } from './hair';

export function HairPanel({ session }: ToolViewProps) {
  const texts = useTexts();
  return <TemplatePanel session={session} tool={hair} title={texts.aiHair} looks={hairStyles} />;
}
