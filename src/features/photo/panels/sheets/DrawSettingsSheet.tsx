import { type CSSProperties, type ReactNode, useState } from 'react';
import { acceptTap } from '../../../../common/tap';
import { useTexts } from '../../../../l10n/texts';
import { haptics } from '../../../../platform/haptics';
import { AppButton } from '../../../../ui/buttons';
import { StrengthPanel } from '../../prepare';
import { drawWithSettings } from '../follow-ups/redraw';
import styles from './DrawSettingsSheet.module.css';
import { PullSheet } from './PullSheet';
import type { SheetProps } from './sheet';

/** What a new draw of the same picture may change: how strongly it is changed, and who is seen. */
export function DrawSettingsSheet({ page, onClosed }: SheetProps) {
  const texts = useTexts();
  const [shown] = useState(() => page.results.selected.peek()?.draw.peek().values);
  const [strength, setStrength] = useState(shown?.strength ?? 50);
  const [skin, setSkin] = useState(shown?.skin);
  const [gender, setGender] = useState(shown?.gender);
  const [isSliding, setSliding] = useState(false);

  function generate(): void {
    if (!acceptTap()) return;
    page.sheet.value = undefined;
    drawWithSettings(page, { strength, skin, gender });
  }

  return (
    <>
      <output className={styles.readOut} data-shown={isSliding || undefined}>
        {strength}%
      </output>
      <PullSheet page={page} name="settings" label={texts.redraw} onClosed={onClosed}>
        <div className={styles.settings}>
          <div
            onPointerDown={({ target }) => setSliding(target instanceof HTMLInputElement)}
            onPointerUp={() => setSliding(false)}
            onPointerCancel={() => setSliding(false)}
          >
            <StrengthPanel value={strength} onChange={setStrength} />
          </div>
          <div className={styles.people}>
            <Choice
              name={texts.skinTone}
              chosen={skin}
              onChoose={setSkin}
              options={[texts.fair, texts.brown, texts.dark]}
              grounds={skinTones}
            />
            <Choice
              name={texts.gender}
              chosen={gender}
              onChoose={setGender}
              options={[
                <img key="male" src="/assets/images/ic_male.png" alt={texts.male} />,
                <img key="female" src="/assets/images/ic_female.png" alt={texts.female} />,
                texts.shareOthers,
              ]}
            />
          </div>
          <AppButton accent className={styles.generate} label={texts.generate} onTap={generate} />
        </div>
      </PullSheet>
    </>
  );
}

const skinTones: readonly CSSProperties[] = [
  { color: '#672d1b', background: 'linear-gradient(#fff0e3, #ffdec0)' },
  { color: '#ffe3c9', background: 'linear-gradient(#c9885a, #784826)' },
  { color: '#ffe3c9', background: 'linear-gradient(#873f29, #42180b)' },
];

interface ChoiceProps {
  name: string;
  options: readonly ReactNode[];
  grounds?: readonly CSSProperties[];
  /** The first one is 1; nothing needs to be chosen. */
  chosen: number | undefined;
  onChoose(option: number | undefined): void;
}

function Choice({ name, options, grounds, chosen, onChoose }: ChoiceProps) {
  return (
    <fieldset className={styles.choice}>
      <legend>{name}</legend>
      {options.map((option, index) => {
        const number = index + 1;
        const isChosen = chosen === number;
        return (
          <button
            key={number}
            aria-pressed={isChosen}
            onClick={() => {
              haptics.light();
              onChoose(isChosen ? undefined : number);
            }}
          >
            <span style={grounds?.[index]}>{option}</span>
          </button>
        );
      })}
    </fieldset>
  );
}
