import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { AppImage } from '../../../ui/AppImage';
import { useLeaving } from '../page/leave';
import { AgainButton } from '../panels/AgainButton';
import { PanelFrame } from '../panels/PanelFrame';
import { sendWords } from '../send-words';
import type { ToolViewProps } from '../table';
import styles from './ChatEditPanel.module.css';
import { showChatSheet } from './ChatSheet';
import { chatEdit, isEmpty, panelHeight, talkOf } from './chat-edit';
import { addPicture } from './pictures';
import { SendButton } from './SendButton';

/** What the user wants changed, in a line; a tap opens the sheet to write in. */
export function ChatEditPanel({ session }: ToolViewProps) {
  const texts = useTexts();
  const leave = useLeaving(session);
  const talk = talkOf(session);
  const wish = useValue(talk.value);
  const isOpen = useValue(talk.isOpen);
  const open = () => {
    haptics.light();
    if (session.isFree()) void showChatSheet(session);
  };
  /** The same once more, of what it has led to. */
  function goOn(): void {
    if (!acceptTap()) return;
    haptics.light();
    const job = session.jobs.current.peek();
    if (job) session.goOn(job.order.tool, job.order.choice);
  }
  return (
    <PanelFrame
      session={session}
      title={texts.chatEdit}
      height={panelHeight}
      onClose={leave}
      end={<AgainButton session={session} onTap={goOn} />}
    >
      <div className={styles.bar} data-gone={isOpen || undefined}>
        {isEmpty(wish) && (
          <button
            className={styles.add}
            aria-label={texts.addYourPhotos}
            onClick={async () => {
              haptics.light();
              if (session.isFree() && (await addPicture(session))) await showChatSheet(session);
            }}
          >
            <img src="/assets/images/ic_chat_add_pic.png" alt="" />
          </button>
        )}
        <button className={styles.words} data-empty={!wish.prompt.trim() || undefined} onClick={open}>
          {wish.pictures.length > 0 && (
            <span className={styles.pictures}>
              {wish.pictures.map((picture, place) => (
                <AppImage
                  // biome-ignore lint/suspicious/noArrayIndexKey: one picture may be there twice
                  key={`${picture} ${place}`}
                  source={picture}
                  style={{ zIndex: wish.pictures.length - place }}
                />
              ))}
            </span>
          )}
          <span>{wish.prompt.trim() || texts.describeEdit}</span>
        </button>
        <SendButton
          isActive={!isEmpty(wish)}
          onTap={() => {
            if (!acceptTap()) return;
            haptics.light();
            void sendWords(session, chatEdit, talk);
          }}
        />
      </div>
    </PanelFrame>
  );
}
