import { TemplateId } from '../../../../data/codes';
import { useTexts } from '../../../../l10n/texts';
import { PageArgs, returnsArg } from '../../../../navigation/page-args';
import { track } from '../../../../tracking/events';
import { openWithResult } from './open-with-result';
import type { SheetProps } from './sheet';
import { ToolSheet } from './ToolSheet';

export function LiveSheet({ page, onClosed }: SheetProps) {
  const texts = useTexts();

  function start(): void {
    track('AIDAUuser_live_start');
    const args = new PageArgs().set(returnsArg, true);
    if (openWithResult(page, TemplateId.livePhoto, args)) track('NU_filter_Live_click');
  }

  return (
    <ToolSheet
      page={page}
      name="live"
      onClosed={onClosed}
      title={texts.livePhoto}
      sample={
        <video
          src="/assets/videos/video_live.mp4"
          poster="/assets/images/video_live.webp"
          autoPlay
          loop
          muted
          playsInline
        />
      }
      description={texts.makePhotoComeAlive}
      action={texts.tryItNow}
      onStart={start}
    />
  );
}
