import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { initAppDirectories } from '../src/data/directories';
import { showTextsIn, type TableName } from '../src/l10n/texts';
import { followInBrowserHistory } from '../src/navigation/browser-history';
import { NavigatorView } from '../src/navigation/NavigatorView';
import { page } from '../src/navigation/page-table';
import { appRouter, homeRoute } from '../src/navigation/routes';
import { preferences } from '../src/platform/preferences';
import '../src/ui/theme.css';
import { ToastLayer } from '../src/ui/toasts';
import styles from './views.module.css';

// What the app does with photos and videos of the device: /dev/media.html?section=picker&locale=de
// A section is a file in dev/media whose default export is a component.

const files = import.meta.glob<{ default: () => ReactNode }>('./media/*.tsx');
const query = new URLSearchParams(location.search);
const wanted = query.get('section');

await initAppDirectories();
await preferences.load();
await showTextsIn((query.get('locale') ?? 'en') as TableName);

const named = Object.entries(files).map(([file, load]) => ({ name: file.replace(/^.*\/|\.tsx$/g, ''), load }));
const chosen = named.filter(({ name }) => !wanted || name === wanted);
const sections = await Promise.all(chosen.map(async ({ name, load }) => ({ name, Section: (await load()).default })));

function Media() {
  return (
    <main className={styles.page}>
      {sections.map(({ name, Section }) => (
        <section key={name} id={name}>
          <h2>{name}</h2>
          <Section />
        </section>
      ))}
    </main>
  );
}

appRouter.go(homeRoute);
followInBrowserHistory(appRouter);
createRoot(document.getElementById('root') as HTMLElement).render(
  <>
    <NavigatorView navigator={appRouter} pages={new Map([page(homeRoute, Media)])} failedPage="Failed" />
    <ToastLayer />
  </>,
);
