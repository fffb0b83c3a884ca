import { useValue } from '../../../common/signals';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { choiceOf } from '../engine/tool-job';
import { useLeaving } from '../page/leave';
import { AgainButton } from '../panels/AgainButton';
import { PanelFrame } from '../panels/PanelFrame';
import type { ToolViewProps } from '../table';
import styles from './EnhancerPanel.module.css';
import { enhancer, inStyle } from './enhancer';

const looks = [
  { style: 2, label: 'realistic', icon: 'ic_enhancer_realistic.png' },
  { style: 1, label: 'anime', icon: 'ic_enhancer_anime.png' },
] as const;

/** Two styles. Its result is there to be saved, so the way out leads from the page. */
export function EnhancerPanel({ session }: ToolViewProps) {
  const texts = useTexts();
  const leave = useLeaving(session);
  const chosen = choiceOf(useValue(session.jobs.current), enhancer);
  function redo(): void {
    haptics.light();
    session.redo();
  }
  return (
    <PanelFrame
      session={session}
      title={texts.enhancer}
      height={175}
      onClose={leave}
      end={<AgainButton session={session} onTap={redo} />}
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
