import { useEffect, useRef, useState } from 'react';
import { useValue } from '../../../common/signals';
import { acceptTap, TapThrottle } from '../../../common/tap';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { useTexts } from '../../../l10n/texts';
import type { PageProps } from '../../../navigation/route';
import { textToVideoRoute } from '../../../navigation/routes';
import { haptics } from '../../../platform/haptics';
import { track } from '../../../tracking/events';
import { AppImage } from '../../../ui/AppImage';
import { BackAppBar } from '../../../ui/BackAppBar';
import { RoundIconButton } from '../../../ui/buttons';
import { keepFocus, useKeyboardInset } from '../../../ui/keyboard';
import { GenerateBar } from '../../creation';
import { useClipSending } from '../sending';
import { ClipDraft, unsentDraft } from './clip-draft';
import { DurationChip } from './DurationChip';
import { dropReferencePicture, pickReferencePicture } from './reference-picture';
import { SampleStrip } from './SampleStrip';
import styles from './TextToVideoPage.module.css';
import { wantedClip } from './wanted-clip';

/** Apart from the general one, so that a picture can be added right after a refused sentence. */
const generateTaps = new TapThrottle();

/** Makes a clip from a sentence, a picture or both. */
export function TextToVideoPage({ extra, close }: PageProps<typeof textToVideoRoute>) {
  const { template, ...given } = extra;
  const texts = useTexts();
  const inset = useKeyboardInset();
  const [draft] = useState(() =>
    given.prompt || given.picture ? new ClipDraft(given.prompt, given.picture) : unsentDraft,
  );
  const send = useClipSending(draft.sending, { route: textToVideoRoute, extra, close });
  const prompt = useValue(draft.prompt);
  const picture = useValue(draft.picture);
  const length = useValue(draft.length);
  const isReady = useValue(draft.isReady);
  // What was changed since then can be sent, too.
  const isSending = useValue(draft.sending.isSending) && draft.sending.isSendingShown();
  const [isMenuOpen, setMenuOpen] = useState(false);
  const field = useRef<HTMLTextAreaElement>(null);
  const panel = useRef<HTMLElement>(null);

  useEffect(() => track('NU_Sora2_prepare'), []);

  function closeMenuFirst(): boolean {
    setMenuOpen(false);
    return !isMenuOpen;
  }

  function write(text: string): void {
    haptics.light();
    draft.prompt.value = text;
    field.current?.scrollTo(0, 0);
  }

  function takeSample(text: string): void {
    track('NU_Sora2_clicktemplate');
    write(text);
  }

  async function addPicture(): Promise<void> {
    if (!acceptTap()) return;
    haptics.light();
    field.current?.blur();
    const path = await pickReferencePicture();
    if (path) draft.picture.value = path;
  }

  function askForSentence(): void {
    field.current?.focus();
    panel.current?.animate([{ borderColor: 'var(--brand-start)' }, {}], { duration: 900, easing: 'ease-in' });
  }

  function generate(): void {
    if (!draft.isReady.peek()) askForSentence();
    else if (generateTaps.accept()) send(wantedClip(draft, template));
  }

  return (
    <div className={styles.page} style={{ paddingBottom: inset }} data-writing={inset > 0 || undefined}>
      <BackAppBar title={template.name} onBack={closeMenuFirst} />
      <main ref={panel} className={styles.panel} onMouseDown={keepFocus}>
        {picture && (
          <div className={styles.picture}>
            <AppImage source={picture} className={styles.thumbnail} />
            <RoundIconButton
              className={styles.remove}
              size={20}
              name={texts.removeImage}
              icon={<img src="/assets/images/ic_delete_chat_edit.png" width={20} height={20} alt="" />}
              onTap={() => {
                draft.picture.value = undefined;
                void dropReferencePicture(picture);
              }}
            />
          </div>
        )}
        <textarea
          ref={field}
          className={styles.prompt}
          value={prompt}
          placeholder={texts.videoIdeaHint}
          aria-label={texts.enterPrompt}
          onChange={({ target }) => {
            draft.prompt.value = target.value;
          }}
        />
        <div className={styles.tools}>
          {!picture && (
            <button className={styles.add} onClick={() => void addPicture()}>
              <img src="/assets/images/ic_img_t2v.png" width={21} height={21} alt="" />
              {fixedTexts.image}
            </button>
          )}
          <DurationChip
            value={length}
            onChange={(value) => {
              draft.length.value = value;
            }}
            isOpen={isMenuOpen}
            setOpen={setMenuOpen}
          />
          {prompt && (
            <RoundIconButton
              className={styles.clear}
              size={30}
              name={texts.clearAction}
              icon={<img src="/assets/images/ic_delete_t2v.png" width={30} height={30} alt="" />}
              onTap={() => write('')}
            />
          )}
        </div>
      </main>
      <SampleStrip onChoose={takeSample} />
      <GenerateBar
        label={isSending ? (picture ? texts.uploading : texts.loading) : undefined}
        veiled={!isReady || isSending}
        onTap={generate}
      />
    </div>
  );
}
