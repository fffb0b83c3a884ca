import { useEffect, useState } from 'react';
import { acceptTap } from '../../common/tap';
import type { DrawModel } from '../../data/draw-model';
import { useTexts } from '../../l10n/texts';
import { track } from '../../tracking/events';
import { AppButton } from '../../ui/buttons';
import { type Close, showPopupRoute } from '../../ui/dialogs';
import { PageDots } from '../../ui/PageDots';
import { TemplateCoverCard } from '../templates';
import { LoopPager } from './LoopPager';
import styles from './SuggestionsPopup.module.css';

interface SuggestionsPopupProps {
  templates: readonly DrawModel[];
  close: Close<DrawModel>;
}

function SuggestionsPopup({ templates, close }: SuggestionsPopupProps) {
  const texts = useTexts();
  const [shown, setShown] = useState(0);

  useEffect(() => {
    track('AInewuser_screen');
    track('AIDAUuser_screen');
  }, []);

  function leave(): void {
    const end = { index: shown, action: 'close' } as const;
    track('AInewuser_screen_end', end);
    track('AIDAUuser_screen_end', end);
    close();
  }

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
            <TemplateCoverCard key={template.id} template={template} compares flags="hidden" />
          ))}
        />
        <button className={styles.close} aria-label={texts.cancel} onClick={leave}>
          <img src="/assets/images/ic_open_screen_close.png" width={30} height={30} alt="" />
        </button>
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
  showPopupRoute<DrawModel>((close) => <SuggestionsPopup templates={templates} close={close} />, {
    barrierColor: '#000000a0',
    duration: 800,
  });
