import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { hostWindow } from '../../../platform/window';
import { AppImage } from '../../../ui/AppImage';
import { type Close, showBottomSheet } from '../../../ui/dialogs';
import { keepFocus, onEnter, useKeyboardInset } from '../../../ui/keyboard';
import type { EditorSession } from '../engine/session';
import { useCovering, useHeight } from '../page/covering';
import { sendWords } from '../send-words';
import styles from './ChatSheet.module.css';
import { chatEdit, isEmpty, mostPictures, talkOf } from './chat-edit';
import { PresetCards } from './PresetCards';
import { addPicture } from './pictures';
import { SendButton } from './SendButton';

/** Below so many pixels over the keyboard, the sheet is made of smaller pieces: the photo has to stay in sight. */
const leastRoom = 440;

/** Lies on the keyboard and goes with it. Everything in it is kept as it is written. */
function ChatSheet({ session, close }: { session: EditorSession; close: Close<undefined> }) {
  const texts = useTexts();
  const inset = useKeyboardInset();
  const talk = talkOf(session);
  const wish = useValue(talk.value);
  const { prompt, pictures } = wish;
  const field = useRef<HTMLTextAreaElement>(null);
  const sheet = useRef<HTMLDivElement>(null);
  useCovering(session, useHeight(sheet));
  const [isPicking, setPicking] = useState(false);
  const isStart = useValue(session.jobs.place) === 0;

  const isUp = inset > 0;
  const isLow = hostWindow.metrics().size.height - inset < leastRoom;
  const leave = useEffectEvent(() => isPicking || close());
  useEffect(() => {
    if (isUp) return () => void leave();
  }, [isUp]);

  function write(): void {
    const { current } = field;
    current?.focus({ preventScroll: true });
    current?.setSelectionRange(current.value.length, current.value.length);
    current?.scrollTo({ top: current.scrollHeight, behavior: 'smooth' });
  }
  useEffect(write, []);

  async function add(): Promise<void> {
    haptics.light();
    setPicking(true);
    await addPicture(session);
    setPicking(false);
    write();
  }

  function send(): void {
    if (!acceptTap()) return;
    haptics.light();
    close();
    void sendWords(session, chatEdit, talk);
  }

  return (
    <div
      ref={sheet}
      className={styles.sheet}
      data-low={isLow || undefined}
      style={{ paddingBottom: inset + 5 }}
      onMouseDown={keepFocus}
    >
      {isEmpty(wish) && isStart && <PresetCards session={session} onChosen={() => requestAnimationFrame(write)} />}
      <div className={styles.box}>
        <div className={styles.pictures} data-scrolls>
          {pictures.map((picture, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: one picture may be there twice
            <div key={`${picture} ${place}`}>
              <AppImage source={picture} className={styles.picture} />
              <button
                className={styles.remove}
                aria-label={texts.removeImage}
                onClick={() => {
                  haptics.light();
                  talk.write({ pictures: pictures.filter((_, index) => index !== place) });
                }}
              >
                <img src="/assets/images/ic_delete_chat_edit.png" alt="" />
              </button>
            </div>
          ))}
          {pictures.length < mostPictures && (
            <button className={styles.add} aria-label={texts.addYourPhotos} onClick={() => void add()}>
              <img src="/assets/images/img_chat_add.png" alt="" />
            </button>
          )}
        </div>
        <textarea
          ref={field}
          value={prompt}
          placeholder={texts.magicEditHint}
          aria-label={texts.describeEdit}
          onChange={({ target }) => talk.write({ prompt: target.value })}
          onKeyDown={onEnter(() => isEmpty(wish) || send())}
          onBlur={({ relatedTarget }) => {
            // Not when the whole app has lost it, nor for a button of the sheet, which Tab leads to.
            if (!isPicking && document.hasFocus() && !sheet.current?.contains(relatedTarget)) close();
          }}
        />
        <SendButton isActive={!isEmpty(wish)} onTap={send} />
      </div>
    </div>
  );
}

/** Lets the user write, above the photo. */
export async function showChatSheet(session: EditorSession): Promise<void> {
  const { isOpen } = talkOf(session);
  if (isOpen.peek()) return;
  isOpen.value = true;
  await showBottomSheet<undefined>((close) => <ChatSheet session={session} close={close} />, {
    barrierColor: 'transparent',
    dragToClose: false,
  });
  isOpen.value = false;
}
