import type { CSSProperties } from 'react';
import type { DrawModel } from '../../data/draw-model';
import { useTexts } from '../../l10n/texts';
import { AppButton } from '../../ui/buttons';
import { type Close, showBottomSheet } from '../../ui/dialogs';
import { SheetFrame } from '../../ui/frames';
import { TemplateCoverCard } from '../templates';
import styles from './ChosenTemplateSheet.module.css';

function ChosenTemplateSheet({ template, close }: { template: DrawModel; close: Close<true> }) {
  const texts = useTexts();
  const { name, recSubtitle, recImageRatio, ratio, recommendationImagePrimaryColor, coverPrimaryColor } = template;
  const color = recommendationImagePrimaryColor ?? coverPrimaryColor ?? '#000000';
  return (
    <SheetFrame className={styles.frame}>
      <div className={styles.sheet} style={{ '--color': color, '--ratio': recImageRatio ?? ratio } as CSSProperties}>
        <h2>{name}</h2>
        <div className={styles.cover}>
          <TemplateCoverCard
            template={template}
            special="recommendation"
            compares
            alwaysMoves
            hasOwnPlayer
            isFirstOffer
          />
        </div>
        <p>{recSubtitle ?? texts.weThinkYoullLike}</p>
        <AppButton className={styles.use} label={texts.tryItNow} onTap={() => close(true)} />
      </div>
    </SheetFrame>
  );
}

/** Offers a new user the template that they came for; gives true when they want to use it. */
export const showChosenTemplate = (template: DrawModel): Promise<true | undefined> =>
  showBottomSheet<true>((close) => <ChosenTemplateSheet template={template} close={close} />);
