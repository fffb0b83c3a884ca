import { useState } from 'react';
import { acceptTap } from '../../common/tap';
import type { DrawModel } from '../../data/draw-model';
import { useTexts } from '../../l10n/texts';
import { track } from '../../tracking/events';
import { AppButton } from '../../ui/buttons';
import type { Close } from '../../ui/dialogs';
import { PageDots } from '../../ui/PageDots';
import { TemplateCoverCard } from '../templates';
import { LoopPager } from './LoopPager';
import { CloseOffer, offerWipe, showOffer } from './offer';
import styles from './SuggestionsPopup.module.css';

interface SuggestionsPopupProps {
  templates: readonly DrawModel[];
  close: Close<DrawModel>;
}

function SuggestionsPopup({ templates, close }: SuggestionsPopupProps) {
  const texts = useTexts();
  const [shown, setShown] = useState(0);

  function open(): void {
    if (!acceptTap()) return;
    track('personalizedpopup_click');
    close(templates[shown]);
  }

  return (
    <div className={styles.popup}>
      <div className={styles.box}>
        <LoopPager
          className={styles.pager}
          stay={3000}
          onPage={setShown}
          pages={templates.map((template) => (
            <TemplateCoverCard key={template.id} template={template} compares={offerWipe} flags="hidden" />
          ))}
        />
        <CloseOffer shown={shown} close={() => close()} />
        <div className={styles.foot}>
          <h2>{texts.weThinkYoullLike}</h2>
          <PageDots count={templates.length} current={shown} duration={3000} />
        </div>
      </div>
      <AppButton className={styles.open} label={texts.tryItNow} onTap={open} />
    </div>
  );
}

/** Suggests templates; gives the one that the user wants to try. */
export const showSuggestions = (templates: readonly DrawModel[]): Promise<DrawModel | undefined> =>
  showOffer<DrawModel>((close) => <SuggestionsPopup templates={templates} close={close} />);
