import { useValue } from '../../../common/signals';
import { useTexts } from '../../../l10n/texts';
import { choiceOf } from '../engine/tool-job';
import { useIsFaceSure } from '../faces/face-part';
import { OptionCard, OptionStrip } from '../panels/OptionStrip';
import { Options } from '../panels/Options';
import { PanelFrame } from '../panels/PanelFrame';
import type { ToolViewProps } from '../table';
import styles from './ExpressionPanel.module.css';
import { expression, expressions, template } from './expression';

export function ExpressionPanel({ session }: ToolViewProps) {
  const texts = useTexts();
  const isSure = useIsFaceSure(session);
  const chosen = choiceOf(useValue(session.jobs.current), expression)?.expression;
  return (
    <PanelFrame session={session} title={texts.expression} height={192}>
      {!isSure && <p className={styles.hint}>{texts.selectFaceToContinue}</p>}
      {isSure && (
        <div className={styles.options}>
          <Options list={expressions}>
            {(options) => (
              <OptionStrip session={session} chosen={chosen}>
                {options.map(({ expression: name, image, isFree }) => (
                  <OptionCard
                    key={name}
                    name={name}
                    picture={image}
                    isChosen={name === chosen}
                    onTap={() => session.choose(expression, { template: { ...template, isFree }, expression: name })}
                    isSmall
                  />
                ))}
              </OptionStrip>
            )}
          </Options>
        </div>
      )}
    </PanelFrame>
  );
}
