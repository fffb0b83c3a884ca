import { TemplateId } from '../../../../data/codes';
import { useTexts } from '../../../../l10n/texts';
import { openWithResult } from './open-with-result';
import type { SheetProps } from './sheet';
import { ToolSheet } from './ToolSheet';

export function EditSheet({ page, onClosed }: SheetProps) {
  const texts = useTexts();
  return (
    <ToolSheet
      page={page}
      name="edit"
      onClosed={onClosed}
      title={texts.chatEdit}
      sample={<img src="/assets/images/img_chat_guide.webp" alt="" />}
      description={texts.chatEditIntro}
      action={texts.tryNow}
      onStart={() => openWithResult(page, TemplateId.resultChatEdit)}
    />
  );
}
