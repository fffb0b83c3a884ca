import { useTexts } from '../../../l10n/texts';
import type { AIProfile } from '../../../net/api/answers';
import { haptics } from '../../../platform/haptics';
import styles from './GenderStep.module.css';

interface GenderStepProps {
  chosen: AIProfile['gender'] | undefined;
  onChoose: (gender: AIProfile['gender']) => void;
}

export function GenderStep({ chosen, onChoose }: GenderStepProps) {
  const texts = useTexts();
  return (
    <div className={styles.genders}>
      <h2>{texts.selectGender}</h2>
      {(['female', 'male'] as const).map((gender) => (
        <button
          key={gender}
          aria-pressed={gender === chosen}
          disabled={chosen !== undefined}
          onClick={() => {
            haptics.light();
            onChoose(gender);
          }}
        >
          <img src={`/assets/images/ic_${gender}.png`} width={26} height={26} alt="" />
          {texts[gender]}
        </button>
      ))}
    </div>
  );
}
