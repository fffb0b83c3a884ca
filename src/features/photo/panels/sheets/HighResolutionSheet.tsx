import { useTexts } from '../../../../l10n/texts';
import { orderLargeCopy } from '../../copies';
import type { SheetProps } from './sheet';
import { ToolSheet } from './ToolSheet';

export function HighResolutionSheet({ page, onClosed }: SheetProps) {
  const texts = useTexts();

  function start(): void {
    page.sheet.value = undefined;
    orderLargeCopy(page);
  }

  return (
    <ToolSheet
      page={page}
      name="hd"
      onClosed={onClosed}
      title={texts.highDefinition}
      description={texts.upscaleIntro}
      action={texts.tryItNow}
      onStart={start}
    />
  );
}
