import { memo, useDeferredValue, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { systemClock } from '../../common/clock';
import { useValue } from '../../common/signals';
import { useTexts } from '../../l10n/texts';
import { playingPopup } from '../../media/players/use-pooled-playback';
import { RoundIconButton } from '../../ui/buttons';
import { CloseIcon } from '../../ui/icons';
import { type Pull, SwipeMoreFooter } from '../../ui/SwipeMoreFooter';
import { atLeisure } from '../../ui/turns';
import styles from './PresetPreviewDialog.module.css';
import { PresetPreviewPage, type UseTemplate } from './PresetPreviewPage';
import type { PresetPreview } from './preset-preview';

/** How far the last page must be pulled away for the next section to come. */
const trigger = 70;

interface PresetPreviewDialogProps {
  preview: PresetPreview;
  use: UseTemplate;
  close: () => void;
}

/** Pages to leaf through. Only the one in front and its neighbours exist. */
export function PresetPreviewDialog({ preview, use, close }: PresetPreviewDialogProps) {
  const texts = useTexts();
  const entries = useValue(preview.entries);
  const front = useValue(preview.front);
  // The neighbours must hold up neither the page that has just come nor the first cover.
  const middle = useDeferredValue(front);
  const reach = useDeferredValue(1, 0);
  const [pull, setPull] = useState<Pull>('pulled');
  const pager = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    const { current: box } = pager;
    if (!box) return;
    // The browser forgets the place while another page lies on top.
    box.scrollLeft = preview.front.peek() * box.clientWidth;
    preview.open();
  }, [preview]);

  useEffect(() => {
    // The clips of home needn't stop before the cover moves.
    const stop = atLeisure(() => {
      playingPopup.value = pager.current ?? undefined;
    });
    return () => {
      stop();
      playingPopup.value = undefined;
    };
  }, []);

  function follow(): void {
    const { scrollLeft, clientWidth } = pager.current as HTMLElement;
    const place = scrollLeft / clientWidth;
    // Pages come into being while nothing moves, but for those who leaf on without a rest.
    if (Math.abs(place - front) > 1.02) settle();
    if (pull !== 'end') setPull(scrollLeft - (entries.length - 1) * clientWidth < trigger ? 'pulled' : 'far');
  }

  function settle(): void {
    const { scrollLeft, clientWidth } = pager.current as HTMLElement;
    if (clientWidth) preview.front.value = Math.min(entries.length - 1, Math.round(scrollLeft / clientWidth));
  }

  async function letGo(): Promise<void> {
    if (pull !== 'far') return;
    const { next } = preview;
    if (!next) return setPull('end');
    await systemClock.sleep(500);
    if (next === preview.next) preview.add(next);
  }

  const count = useRef(entries.length);
  useLayoutEffect(() => {
    const { current: box } = pager;
    if (!box || count.current === entries.length) return;
    count.current = entries.length;
    box.scrollTo({ left: (Math.round(box.scrollLeft / box.clientWidth) + 1) * box.clientWidth, behavior: 'smooth' });
  }, [entries]);

  return (
    <div className={styles.preview}>
      <button className={styles.beside} aria-label={texts.back} onClick={close} />
      <div
        ref={pager}
        className={styles.pager}
        data-scrolls
        onScroll={follow}
        onScrollEnd={settle}
        onTouchEnd={letGo}
        onPointerUp={letGo}
        onWheel={letGo}
      >
        {entries.map((entry, place) => (
          <Slot
            // biome-ignore lint/suspicious/noArrayIndexKey: a page is known by its place
            key={place}
            {...{ entry, preview, use }}
            isFront={place === front}
            isNear={place === front || Math.abs(place - middle) <= reach}
          />
        ))}
        <SwipeMoreFooter pull={pull} />
      </div>
      <RoundIconButton
        className={styles.close}
        size={35}
        name={texts.cancel}
        icon={<CloseIcon size={15} />}
        onTap={close}
      />
    </div>
  );
}

interface SlotProps extends Omit<Parameters<typeof PresetPreviewPage>[0], 'isFront'> {
  isFront: boolean;
  isNear: boolean;
}

const Slot = memo(({ isNear, ...page }: SlotProps) => (
  <div className={styles.slot} inert={!page.isFront}>
    {isNear && <PresetPreviewPage {...page} />}
  </div>
));
