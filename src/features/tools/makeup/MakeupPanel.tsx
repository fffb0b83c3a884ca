import { useValue } from '../../../common/signals';
import type { DrawModel } from '../../../data/draw-model';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { choiceOf } from '../engine/tool-job';
import { useIsFaceSure } from '../faces/face-part';
import { PanelFrame } from '../panels/PanelFrame';
import { TemplateStrip } from '../panels/TemplateStrip';
import type { ToolViewProps } from '../table';
import styles from './MakeupPanel.module.css';
import { makeup, makeupLooks, strengths } from './makeup';

export function MakeupPanel({ session }: ToolViewProps) {
  const texts = useTexts();
  const isSure = useIsFaceSure(session);
  const chosen = choiceOf(useValue(session.jobs.current), makeup);

  function choose(template: DrawModel): void {
    const isAgain = template.id === chosen?.template.id;
    session.choose(makeup, isAgain ? chosen : { template, strength: 'middle' });
  }

  return (
    <PanelFrame session={session} title={texts.makeup} height={183}>
      {!isSure && session.wanted !== undefined && <p className={styles.hint}>{texts.selectFaceToContinue}</p>}
      {chosen && (
        <div className={styles.strengths}>
          {strengths.map((strength, place) => (
            <button
              key={strength}
              aria-pressed={strength === chosen.strength}
              onClick={() => {
                haptics.light();
                session.choose(makeup, { ...chosen, strength });
              }}
            >
              <span>{place + 1}</span>
            </button>
          ))}
        </div>
      )}
      <TemplateStrip
        session={session}
        list={makeupLooks}
        chosenId={chosen?.template.id}
        onChoose={choose}
        mayBegin={isSure}
      />
    </PanelFrame>
  );
}
