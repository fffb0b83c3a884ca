import { useValue } from '../../../common/signals';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import type { EditorSession } from '../engine/session';
import { choiceOf } from '../engine/tool-job';
import { useLeaving } from '../page/leave';
import { PanelFrame } from '../panels/PanelFrame';
import styles from './EnhancerPanel.module.css';
import { enhancer, inStyle } from './enhancer';

const looks = [
  { style: 2, label: 'realistic', icon: 'ic_enhancer_realistic.png' },
  { style: 1, label: 'anime', icon: 'ic_enhancer_anime.png' },
] as const;

/** Two styles. Its result is there to be saved, so the way out leads from the page. */
export function EnhancerPanel({ session }: { session: EditorSession }) {
  const texts = useTexts();
  const leave = useLeaving(session);
  const chosen = choiceOf(useValue(session.jobs.current), enhancer);
  return (
    <PanelFrame
      session={session}
      title={texts.enhancer}
      height={175}
      onClose={leave}
      end={<RedoButton session={session} />}
    >
      <div className={styles.looks}>
        {looks.map(({ style, label, icon }) => (
          <button
            key={style}
            aria-pressed={chosen?.style === style}
            onClick={() => {
              haptics.light();
              session.choose(enhancer, inStyle(style));
            }}
          >
            <img src={`/assets/images/${icon}`} alt="" />
            {texts[label]}
          </button>
        ))}
      </div>
    </PanelFrame>
  );
}

function RedoButton({ session }: { session: EditorSession }) {
  const texts = useTexts();
  const isReady = useValue(session.isReady);
  return (
    <button
      aria-label={texts.redraw}
      disabled={!isReady}
      onClick={() => {
        haptics.light();
        session.redo();
      }}
    >
      <img src="/assets/images/ic_image_redraw.png" width={16} alt="" />
    </button>
  );
}
