import { useState } from 'react';
import { useValue } from '../../../common/signals';
import { fixedTexts } from '../../../l10n/fixed-texts';
import type { BodyContourOption } from '../../../net/api/answers';
import { choiceOf } from '../engine/tool-job';
import { OptionCard, OptionStrip } from '../panels/OptionStrip';
import { Options } from '../panels/Options';
import { PanelFrame } from '../panels/PanelFrame';
import type { ToolViewProps } from '../table';
import styles from './BodyContourPanel.module.css';
import { bodyContour, contourModes, template } from './body-contour';

type Strength = BodyContourOption['strengths'][number];

/** What can be shaped. The open one also shows how much. */
export function BodyContourPanel({ session }: ToolViewProps) {
  const chosen = choiceOf(useValue(session.jobs.current), bodyContour);
  const [open, setOpen] = useState<string>();
  const choose = (mode: string, { strength, isFree }: Strength) =>
    session.choose(bodyContour, { template: { ...template, isFree }, mode, strength });

  /** An opened one begins with its first strength. */
  function toggle({ mode, strengths: [first] }: BodyContourOption): void {
    if (!session.isFree()) return;
    setOpen(mode === open ? undefined : mode);
    if (mode !== open && first) choose(mode, first);
  }

  return (
    <PanelFrame session={session} title={fixedTexts.bodyContour} height={192}>
      <Options list={contourModes}>
        {(modes) => (
          <OptionStrip session={session} chosen={chosen && `${chosen.mode} ${chosen.strength}`}>
            {modes.map((option) => (
              <div key={option.mode} className={styles.mode} data-open={option.mode === open || undefined}>
                <OptionCard
                  name={option.mode}
                  picture={option.image}
                  isChosen={option.mode === chosen?.mode && option.mode !== open}
                  onTap={() => toggle(option)}
                  isSmall
                />
                {option.mode === open &&
                  option.strengths.map((each) => (
                    <OptionCard
                      key={each.strength}
                      name={each.strength}
                      picture={each.image}
                      isChosen={option.mode === chosen?.mode && each.strength === chosen.strength}
                      onTap={() => choose(option.mode, each)}
                      ratio={44 / 56}
                      isSmall
                    />
                  ))}
              </div>
            ))}
          </OptionStrip>
        )}
      </Options>
    </PanelFrame>
  );
}
