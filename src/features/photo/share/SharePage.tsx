/*
 * Lays out the share page: a header with the ways out, the chosen form, a strip to choose another
 * and the bar of targets. The view signal of `SharePageState` alone says which form is shown; the
 * strip asks the state for a change, and the new value flows back into all the parts. Leaving goes
 * through `close`, whose answer tells the opener where to go next.
 */
import { useValue } from '../../../common/signals';
import { type L, useTexts } from '../../../l10n/texts';
import { usePageState } from '../../../navigation/NavigatorView';
import { haptics } from '../../../platform/haptics';
import type { Close } from '../../../ui/dialogs';
import { ShareBar } from './ShareBar';
import { ShareContent } from './ShareContent';
import styles from './SharePage.module.css';
import type { SharePageState } from './share-state';
import type { ShareView } from './views';

interface SharePageProps {
  open: () => SharePageState;
  /** True leads home. */
  close: Close<boolean>;
}

/** A picture in up to four forms, and where each can go from here. */
export function SharePage({ open, close }: SharePageProps) {
  const texts = useTexts();
  // Passed on uncalled, as the function from `openSharePage` builds a new state at each call.
  const share = usePageState(open);
  const view = useValue(share.view);
  return (
    <main className={styles.page}>
      <header className={styles.header}>
        <button aria-label={texts.back} onClick={() => close(false)}>
          <img src="/assets/images/ic_back.png" height={24} alt="" />
        </button>
        <h1 key={view}>{nameOf(view, texts)}</h1>
        <button aria-label={texts.home} onClick={() => close(true)}>
          <img src="/assets/images/ic_result_home.png" height={30} alt="" />
        </button>
      </header>
      <div className={styles.content}>
        <ShareContent key={view} share={share} view={view} />
        <ViewStrip share={share} view={view} />
      </div>
      <ShareBar share={share} view={view} />
    </main>
  );
}

/**
 * The type ties each view to a key that `L` really has. A new `ShareView` doesn't compile until it
 * has a name here and an icon below.
 */
const names: Record<ShareView, keyof L & ('videoLabel' | 'compare' | 'original' | 'decorate')> = {
  video: 'videoLabel',
  compare: 'compare',
  original: 'original',
  decorate: 'decorate',
};
const nameOf = (view: ShareView, texts: L): string => texts[names[view]];

const icons: Record<ShareView, string> = {
  video: 'ic_group_video',
  compare: 'ic_group_compare',
  original: 'ic_group_origin',
  decorate: 'ic_template',
};

/** Switches between the forms. */
function ViewStrip({ share, view: current }: { share: SharePageState; view: ShareView }) {
  const texts = useTexts();

  function select(view: ShareView): void {
    // A tap on the form that is already shown gives no haptic either.
    if (view === current) return;
    haptics.light();
    void share.select(view);
  }

  // `aria-current` is left out for the other buttons by way of `undefined`; React would write a
  // plain false into the page as text.
  return (
    <nav className={styles.strip} data-scrolls>
      {share.views.map((view) => (
        <button key={view} aria-current={view === current || undefined} onClick={() => select(view)}>
          <img className={styles.icon} src={`/assets/images/${icons[view]}.png`} alt="" />
          <span>{nameOf(view, texts)}</span>
          {view === 'video' && <img className={styles.flag} src="/assets/images/tool_new_flag.png" alt="" />}
        </button>
      ))}
    </nav>
  );
}
