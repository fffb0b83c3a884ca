import { useValue } from '../../common/signals';
import { acceptTap } from '../../common/tap';
import { useTexts } from '../../l10n/texts';
import { appRouter, searchRoute } from '../../navigation/routes';
import { haptics } from '../../platform/haptics';
import { homeCatalog } from '../catalog';
import { toggleSideMenu } from '../home-tabs';
import { Feed } from './feed/Feed';
import { HomeMissing } from './HomeMissing';
import { HomePlaceholder } from './HomePlaceholder';
import styles from './HomeTab.module.css';

/** Everything that the app offers, below a bar that lets the pictures shine through. */
export function HomeTab() {
  return (
    <div className={styles.tab}>
      <Body />
      <AppBar />
    </div>
  );
}

function Body() {
  const content = useValue(homeCatalog.content);
  if (content.kind === 'loading') return <HomePlaceholder />;
  if (content.kind === 'failed') return <HomeMissing />;
  const { value } = content;
  return <Feed content={value} />;
}

function AppBar() {
  const texts = useTexts();
  const button = (icon: string, name: string, act: () => void) => (
    <button
      aria-label={name}
      onClick={() => {
        haptics.light();
        act();
      }}
    >
      <img src={`/assets/images/${icon}`} width={33} height={33} alt="" />
    </button>
  );
  return (
    <header className={styles.bar}>
      {button('ic_search_action.png', texts.search, () => acceptTap() && void appRouter.push(searchRoute))}
      <img src="/assets/images/ic_logo_vexa.webp" height={32} alt="Vexa AI" />
      {button('ic_more_action.png', texts.shareMore, toggleSideMenu)}
    </header>
  );
}
