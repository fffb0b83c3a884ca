import { appLogError } from '../../../common/logger';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { AppImage } from '../../../ui/AppImage';
import { keepFocus } from '../../../ui/keyboard';
import { showToast } from '../../../ui/toasts';
import type { EditorSession } from '../engine/session';
import { talkOf } from './chat-edit';
import styles from './PresetCards.module.css';
import { type Preset, picturesOf, presets } from './presets';

interface PresetCardsProps {
  session: EditorSession;
  /** The words are in the field. */
  onChosen(): void;
}

/** Ready wishes, for whoever doesn't know yet what can be asked for. */
export function PresetCards({ session, onChosen }: PresetCardsProps) {
  const texts = useTexts();
  async function choose(preset: Preset): Promise<void> {
    haptics.light();
    const pictures = await picturesOf(preset, session.folder);
    if (session.signal.aborted) return;
    talkOf(session).write({ prompt: preset.prompt, pictures });
    onChosen();
  }
  function tellFailure(error: unknown): void {
    appLogError('A preset could not be chosen', error);
    showToast(texts.networkErrorTryAgain);
  }
  return (
    <div className={styles.cards} data-scrolls onMouseDown={keepFocus}>
      {presets.map((preset) => (
        <button key={preset.label} onClick={() => choose(preset).catch(tellFailure)}>
          <AppImage source={`assets/images/${preset.cover}`} className={styles.cover} />
          <span>{texts[preset.label]}</span>
        </button>
      ))}
    </div>
  );
}
