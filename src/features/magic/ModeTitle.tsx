import { useTexts } from '../../l10n/texts';
import { haptics } from '../../platform/haptics';
import { type Close, showPopupRoute } from '../../ui/dialogs';
import styles from './ModeTitle.module.css';

/** Who says how the painted part is drawn: the words alone, or the user's choice of style and strength, too. */
export type MagicBrushMode = 'advanced' | 'general';

const modes = [
  { mode: 'advanced', title: 'advancedMode', text: 'liberatedAiArtGenerator', isNew: true },
  { mode: 'general', title: 'generalMode', text: 'poweredByEasyModels', isNew: false },
] as const;

function ModeMenu({ mode: current, close }: { mode: MagicBrushMode; close: Close<MagicBrushMode> }) {
  const texts = useTexts();
  return (
    <>
      <div className={styles.beside} onClick={() => close()} />
      <div className={styles.menu}>
        <h2>{texts.selectMode}</h2>
        {modes.map(({ mode, title, text, isNew }) => (
          <button key={mode} aria-pressed={mode === current} onClick={() => close(mode)}>
            <img src={`/assets/images/ic_mode_${mode}.png`} width={27} alt="" />
            <span>
              {texts[title]}
              <small>{texts[text]}</small>
            </span>
            {isNew && <img src="/assets/images/ic_new_mode.png" height={15} alt="" />}
          </button>
        ))}
      </div>
    </>
  );
}

/** Lets the user choose a mode below the top bar; nothing when it stays as it is. */
export const askForMode = (mode: MagicBrushMode): Promise<MagicBrushMode | undefined> =>
  showPopupRoute<MagicBrushMode>((close) => <ModeMenu mode={mode} close={close} />, {
    barrierColor: '#0000008a',
    duration: 300,
  });

interface ModeTitleProps {
  mode: MagicBrushMode;
  onChange(mode: MagicBrushMode): void;
}

/** The page's title: the mode, which a tap changes. */
export function ModeTitle({ mode, onChange }: ModeTitleProps) {
  const texts = useTexts();
  async function choose(): Promise<void> {
    haptics.light();
    const next = await askForMode(mode);
    if (next) onChange(next);
  }
  return (
    <button className={styles.title} aria-haspopup="menu" onClick={() => void choose()}>
      <small>{texts.selectMode}</small>
      <span>
        {mode === 'general' ? texts.generalMode : texts.advancedMode}
        <img src="/assets/images/ic_prompt_guide_down.png" width={12} height={12} alt="" />
      </span>
    </button>
  );
}
