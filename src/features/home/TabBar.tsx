import { useValue } from '../../common/signals';
import { useTexts } from '../../l10n/texts';
import { haptics } from '../../platform/haptics';
import { homeTabs, selectHomeTab } from '../home-tabs';
import styles from './TabBar.module.css';
import { worksNews } from './works-news';

const tabs = [
  { icon: 'ic_tab_home', label: 'home' },
  { icon: 'ic_tab_asset', label: 'asset' },
] as const;

/** Of an icon. Both are there, so that a tap waits for none. */
const looks = ['def', 'sel'] as const;

/** The two halves of the home page, and a sign when there is news of the user's clips. */
export function TabBar() {
  const texts = useTexts();
  const selected = useValue(homeTabs.selected);
  const news = useValue(worksNews);

  function select(index: number): void {
    if (index === selected) return;
    haptics.light();
    selectHomeTab(index);
  }

  return (
    <div className={styles.bar} role="tablist">
      {tabs.map(({ icon, label }, index) => (
        <button key={icon} role="tab" aria-selected={index === selected} onClick={() => select(index)}>
          <span className={styles.icon}>
            {looks.map((look) => (
              <img
                key={look}
                hidden={(look === 'sel') !== (index === selected)}
                src={`/assets/images/svg/${icon}_${look}.svg`}
                alt=""
              />
            ))}
            {index === 1 && news && <Badge news={news} />}
          </span>
          {texts[label]}
        </button>
      ))}
    </div>
  );
}

function Badge({ news }: { news: 'done' | 'running' | 'failed' }) {
  if (news === 'running') return <i className={styles.running} />;
  return (
    <img className={styles.badge} src={`/assets/images/flag_me_${news === 'done' ? 'done' : 'fail'}.png`} alt="" />
  );
}
