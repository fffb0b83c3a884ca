import { useValue } from '../../../common/signals';
import { hostWindow } from '../../../platform/window';
import { useCovering } from '../page/covering';
import type { ToolViewProps } from '../table';
import { showChatSheet } from './ChatSheet';
import { isEmpty, panelHeight, talkOf } from './chat-edit';
import styles from './FirstWishes.module.css';
import { PresetCards } from './PresetCards';

/** The cards and the space around them. */
const wishesHeight = 101;

/** Ready wishes below the photo, until the user has one. */
export function FirstWishes({ session }: ToolViewProps) {
  const talk = talkOf(session);
  const wish = useValue(talk.value);
  const isWriting = useValue(talk.isOpen);
  const hasSteps = useValue(session.jobs.count) > 0;
  const isGone = hasSteps || isWriting || !isEmpty(wish);
  useCovering(session, isGone ? 0 : panelHeight + hostWindow.metrics().insets.bottom + wishesHeight);
  return (
    <div className={styles.wishes} data-gone={isGone || undefined} inert={isGone}>
      <PresetCards session={session} onChosen={() => void showChatSheet(session)} />
    </div>
  );
}
