import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { showComingSoon } from '../../../ui/toasts';
import { type ToolViewProps, toolTable } from '../table';
import styles from './Workbench.module.css';

/** All tools, and the way back through what they have done. */
export function Workbench({ session }: ToolViewProps) {
  const texts = useTexts();
  return (
    <section className={styles.panel}>
      <Steps session={session} />
      <nav className={styles.bar} aria-label={texts.aiEditor} data-scrolls>
        {toolTable.map(({ name, icon, label, open }) => (
          <button
            key={name}
            onClick={() => {
              if (!acceptTap()) return;
              haptics.light();
              if (open) void session.openTool(open.tool);
              else showComingSoon();
            }}
          >
            <img src={`/assets/images/${icon}`} alt="" />
            <span>{label(texts)}</span>
          </button>
        ))}
      </nav>
    </section>
  );
}

function Steps({ session }: ToolViewProps) {
  const texts = useTexts();
  const last = useValue(session.steps).length - 1;
  const place = useValue(session.place);
  if (!last) return null;
  const go = (by: -1 | 1) => () => {
    haptics.light();
    session.go(by);
  };
  return (
    <div className={styles.steps}>
      <button aria-label={texts.undo} disabled={place === 0} onClick={go(-1)}>
        <img src="/assets/images/ic_undo_left.png" alt="" />
      </button>
      <button aria-label={fixedTexts.redo} disabled={place === last} onClick={go(1)}>
        <img src="/assets/images/ic_undo_left.png" alt="" />
      </button>
    </div>
  );
}
