import { useValue } from '../../../common/signals';
import { useTexts } from '../../../l10n/texts';
import type { ToolViewProps } from '../table';

/** Asks for the same once more, when it has led to something. */
export function AgainButton({ session, onTap }: ToolViewProps & { onTap(): void }) {
  const texts = useTexts();
  const isReady = useValue(session.isReady);
  return (
    <button aria-label={texts.redraw} disabled={!isReady} onClick={onTap}>
      <img src="/assets/images/ic_image_redraw.png" width={16} alt="" />
    </button>
  );
}
