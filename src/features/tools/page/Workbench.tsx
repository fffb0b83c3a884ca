import { acceptTap } from '../../../common/tap';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { type ToolViewProps, toolTable } from '../table';
import styles from './Workbench.module.css';

/** All tools. */
export function Workbench({ session }: ToolViewProps) {
  const texts = useTexts();
  return (
    <section className={styles.panel}>
      <nav className={styles.bar} aria-label={texts.aiEditor} data-scrolls>
        {toolTable.map(({ tool, icon, label }) => (
          <button
            key={tool.name}
            onClick={() => {
              if (!acceptTap()) return;
              haptics.light();
              void session.openTool(tool);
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
