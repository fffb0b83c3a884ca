import { appPrefs } from '../../../../data/settings';
import { useTexts } from '../../../../l10n/texts';
import { track } from '../../../../tracking/events';
import { showSpotlight } from '../../../../ui/Spotlight';
import surfaces from '../../../../ui/surfaces.module.css';
import { TagText } from '../../../../ui/TagText';
import styles from './HighResolutionGuide.module.css';

/** Points at the button for large copies, once. Gives true when it was shown. */
export async function showHighResolutionGuide(): Promise<boolean> {
  if (appPrefs.highResolutionGuideShown.get()) return false;
  let isShown = false;
  await showSpotlight<undefined>(
    'hd',
    (close, button) => {
      isShown = true;
      track('AInewuser_HDTutorial');
      return <HighResolutionGuide button={button} close={() => close()} />;
    },
    { radius: 7 },
  );
  if (isShown) void appPrefs.highResolutionGuideShown.set(true);
  return isShown;
}

function HighResolutionGuide({ button, close }: { button: DOMRect; close(): void }) {
  const texts = useTexts();
  return (
    <div className={styles.guide} onClick={close}>
      <div
        className={`${surfaces.bubble} ${styles.bubble}`}
        data-tip="right"
        style={{ top: button.y + button.height / 2, width: button.x - 28 }}
      >
        <TagText text={texts.upscaleHint} />
        <button>{texts.gotIt}</button>
      </div>
      <img
        className={styles.finger}
        src="/assets/images/ic_guide_finger.png"
        alt=""
        style={{ left: button.x - 10, top: button.bottom }}
      />
    </div>
  );
}
