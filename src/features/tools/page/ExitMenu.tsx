import { useTexts } from '../../../l10n/texts';
import { type Close, showPopupRoute } from '../../../ui/dialogs';
import styles from './ExitMenu.module.css';

function ExitMenu({ close }: { close: Close<boolean> }) {
  const texts = useTexts();
  return (
    <div className={styles.screen} onClick={() => close()}>
      <button onClick={() => close(true)}>
        <img src="/assets/images/ic_bs_exit.png" width={18} alt="" />
        {texts.exitWithoutSaving}
      </button>
      <button onClick={() => close(false)}>
        <img src="/assets/images/ic_bs_cross.png" width={13} alt="" />
        {texts.stay}
      </button>
    </div>
  );
}

/** Asked before results are left that aren't saved; only true lets them go. */
export const showExitMenu = (): Promise<boolean | undefined> =>
  showPopupRoute<boolean>((close) => <ExitMenu close={close} />, { barrierColor: '#00000073' });
