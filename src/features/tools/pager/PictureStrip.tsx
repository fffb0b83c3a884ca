import { type CSSProperties, useEffect, useRef } from 'react';
import { useValue } from '../../../common/signals';
import type { PhotoPager } from '../../../editor/viewers/photo-pager';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import type { PictureView, ToolPicture } from '../engine/tool-job';
import { BlurredPicture } from '../page/BlurredPicture';
import type { ToolViewProps } from '../table';
import { useBackdrop } from './backdrop';
import styles from './PictureStrip.module.css';

/** The user has looked at them. */
const seen = new WeakSet<ToolPicture>();

interface PictureStripProps extends ToolViewProps {
  pager: PhotoPager;
}

/** All pages in small, to go to any of them. */
export function PictureStrip({ session, pager }: PictureStripProps) {
  const texts = useTexts();
  const pictures = useValue(session.jobs.alike).flatMap((job) => job.pictures);
  const isBusy = useValue(session.jobs.isBusy);
  const place = useValue(pager.page);
  const strip = useRef<HTMLElement>(null);
  const backdrop = useBackdrop(useValue(session.photo).path);
  useEffect(() => {
    strip.current?.children[place]?.scrollIntoView({ inline: 'center', block: 'nearest', behavior: 'smooth' });
  }, [place]);
  const turnTo = (index: number) => {
    haptics.light();
    pager.turnTo(index);
  };
  return (
    <nav
      ref={strip}
      className={styles.strip}
      style={{ '--backdrop': backdrop && `url(${backdrop})` } as CSSProperties}
      data-scrolls
    >
      {pictures.map((picture, index) => (
        <button
          key={`${picture.job.id} ${picture.place}`}
          aria-label={`${fixedTexts.image} ${index + 1}`}
          aria-current={index === place || undefined}
          onClick={() => {
            if (picture.view.peek().kind === 'failed') void picture.fetch();
            turnTo(index);
          }}
        >
          <Cell picture={picture} isChosen={index === place} />
        </button>
      ))}
      {!isBusy && (
        <button
          className={styles.more}
          aria-label={texts.createMore}
          aria-current={place === pictures.length || undefined}
          onClick={() => turnTo(pictures.length)}
        >
          <span>+</span>
        </button>
      )}
    </nav>
  );
}

function Cell({ picture, isChosen }: { picture: ToolPicture; isChosen: boolean }) {
  const view = useValue(picture.view);
  const isReady = view.kind === 'ready';
  useEffect(() => {
    if (isChosen && isReady) seen.add(picture);
  }, [picture, isChosen, isReady]);
  const icon = iconOf(view);
  return (
    <>
      <span>
        {isReady && <BlurredPicture source={view.photo.path} strength={view.isCovered ? 36 : 0} gray={255} />}
        {icon && <img src={`/assets/images/${icon}.png`} alt="" />}
      </span>
      {isReady && !isChosen && !seen.has(picture) && <i />}
    </>
  );
}

function iconOf(view: PictureView): string | undefined {
  if (view.kind !== 'failed') return undefined;
  return view.why === 'picture' ? 'ic_retry_download_composite' : 'ic_render_fail';
}
