import { useValue } from '../../../common/signals';
import type { ToolViewProps } from '../table';
import { showChatSheet } from './ChatSheet';
import { isEmpty, talkOf } from './chat-edit';
import styles from './FirstWishes.module.css';
import { PresetCards } from './PresetCards';

/** Ready wishes on the photo, until the user has one. */
export function FirstWishes({ session }: ToolViewProps) {
  const talk = talkOf(session);
  const wish = useValue(talk.value);
  const isWriting = useValue(talk.isOpen);
  const hasSteps = useValue(session.jobs.count) > 0;
  const isGone = hasSteps || isWriting || !isEmpty(wish);
  return (
    <div className={styles.wishes} data-gone={isGone || undefined} inert={isGone}>
      <PresetCards session={session} onChosen={() => void showChatSheet(session)} />
    </div>
  );
}
