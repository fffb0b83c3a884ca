/*
 * Shows what can be done with the shown form: a button to decorate the picture and one for each
 * place it can go. The view and the kind of picture decide the targets, and a tap hands the whole
 * page state to `shareTo`, which finds the right file itself.
 */
import { useState } from 'react';
import { useValue } from '../../../common/signals';
import { TapGuard } from '../../../common/tap';
import { type L, useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import styles from './ShareBar.module.css';
import { shareTo } from './send';
import type { SharePageState } from './share-state';
import { type ShareTarget, type ShareView, shareTargetsOf } from './views';

interface ShareBarProps {
  share: SharePageState;
  view: ShareView;
}

/** Where the shown form can go. A clip has to be there first. */
export function ShareBar({ share, view }: ShareBarProps) {
  const clip = useValue(share.clip.state);
  // Also true for a clip that failed or has not begun, so the footer stays empty until `ready`.
  // The other forms need no clip and show their buttons at once.
  const isWaiting = view === 'video' && clip.kind !== 'ready';
  return (
    <footer className={styles.bar}>
      {!isWaiting && (
        <>
          <DecorateButton share={share} view={view} />
          <i className={styles.handle} />
          <div className={styles.targets} data-scrolls>
            {shareTargetsOf(view, share.kind).map((target) => (
              <Target key={target} target={target} share={share} />
            ))}
          </div>
        </>
      )}
    </footer>
  );
}

function DecorateButton({ share, view }: ShareBarProps) {
  const texts = useTexts();
  const isDecorated = useValue(share.decorated) !== undefined;
  // Once there is a decoration, the button stays only on the `decorate` form, where it offers to
  // edit.
  if (isDecorated && view !== 'decorate') return null;
  return (
    <button
      className={styles.decorate}
      data-again={isDecorated || undefined}
      onClick={() => {
        haptics.light();
        void share.decorate();
      }}
    >
      <img src={`/assets/images/${isDecorated ? 'ic_editor' : 'ic_template'}.png`} alt="" />
      {isDecorated ? texts.edit : texts.decorate}
    </button>
  );
}

const names: Record<ShareTarget, (texts: L) => string> = {
  save: ({ save }) => save,
  copy: ({ copy }) => copy,
  tiktok: ({ shareTikTok }) => shareTikTok,
  instagram: ({ shareInstagram }) => shareInstagram,
  facebook: ({ shareFacebook }) => shareFacebook,
  whatsapp: ({ shareWhatsApp }) => shareWhatsApp,
  more: ({ shareMore }) => shareMore,
};

function Target({ target, share }: { target: ShareTarget; share: SharePageState }) {
  // The label the user sees is also what `shareTo` passes on to the tracking.
  const name = names[target](useTexts());
  // The initializer keeps one guard for the button's whole life; a new one at each render would
  // know nothing of earlier taps.
  const [guard] = useState(() => new TapGuard());
  return (
    <button className={styles.target} onClick={() => guard.accept() && void shareTo(target, name, share)}>
      <img src={`/assets/images/btn_share_${target}_round.png`} alt="" />
      {name}
    </button>
  );
}
