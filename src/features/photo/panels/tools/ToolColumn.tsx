import { useValue } from '../../../../common/signals';
import { acceptTap } from '../../../../common/tap';
import { useTexts } from '../../../../l10n/texts';
import { haptics } from '../../../../platform/haptics';
import { useSpotlightTarget } from '../../../../ui/Spotlight';
import type { ResultEntry } from '../../result/entry';
import type { ResultPageState } from '../../result/page-state';
import { edit } from './edit';
import { highResolution } from './high-resolution';
import { live } from './live';
import { share } from './share';
import styles from './ToolColumn.module.css';
import type { ResultTool } from './tool';
import { variation } from './variation';

/** In the order in which they stand there. */
const tools: readonly ResultTool[] = [edit, highResolution, live, variation, share];

/** What can be done with the picture in front, once it is finished and may be seen. */
export function ToolColumn({ page }: { page: ResultPageState }) {
  const entry = useValue(page.results.selected);
  return entry && <Tools page={page} entry={entry} />;
}

function Tools({ page, entry }: { page: ResultPageState; entry: ResultEntry }) {
  const isShown = useValue(entry.open) !== undefined;
  const isBusy = useValue(page.sheet) !== undefined;
  return (
    <div className={styles.column} data-shown={isShown || undefined} inert={!isShown || isBusy}>
      {tools
        .filter(({ isFor }) => isFor?.(entry) ?? true)
        .map((tool) => (
          <ToolButton key={tool.name} tool={tool} page={page} />
        ))}
    </div>
  );
}

function ToolButton({ tool, page }: { tool: ResultTool; page: ResultPageState }) {
  const texts = useTexts();
  const target = useSpotlightTarget<HTMLButtonElement>(tool.name);

  function open(): void {
    if (!acceptTap()) return;
    haptics.light();
    tool.open(page);
  }

  return (
    <button ref={target} onClick={open}>
      <img src={tool.icon} alt="" />
      <span>{tool.label(texts)}</span>
    </button>
  );
}
