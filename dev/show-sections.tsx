/*
 * Starts a page with chosen sections inside the app's own navigator, toasts and debug overlay.
 * `showSections` takes loaders by file path, prepares folders, preferences and texts one after the
 * other, then loads the wanted sections into `sections`. `Sections` reads that variable when the
 * home route is drawn, so it has to be filled before the render.
 */
import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { initAppDirectories } from '../src/data/directories';
import { showTextsIn, type TableName } from '../src/l10n/texts';
import { followInBrowserHistory } from '../src/navigation/browser-history';
import { NavigatorView } from '../src/navigation/NavigatorView';
import { page } from '../src/navigation/page-table';
import { appRouter, homeRoute } from '../src/navigation/routes';
import { preferences } from '../src/platform/preferences';
import { DebugOverlay } from '../src/ui/DebugOverlay';
import { scrollWithMouse } from '../src/ui/mouse-scroll';
import '../src/ui/theme.css';
import { ToastLayer } from '../src/ui/toasts';
import styles from './views.module.css';

/**
 * No React state: a new value set after the render would not draw the page again.
 */
let sections: { name: string; Section: Section['default'] }[] = [];

function Sections() {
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

/** A file with one of the things to try out. */
export interface Section {
  default: () => ReactNode;
}

const query = new URLSearchParams(location.search);

/** Shows a folder's sections with all that the app needs for real work: `?section=NAME,NAME&locale=de` */
export async function showSections(
  files: Record<string, () => Promise<Section>>,
  locale = query.get('locale') ?? 'en',
): Promise<void> {
  // Without `section` this is undefined and all files are taken. A name that fits no file is
  // passed over without an error.
  const wanted = query.get('section')?.split(',');
  await initAppDirectories();
  await preferences.load();
  await showTextsIn(locale as TableName);

  // Cuts off the folders and the ending: `./sections/texts.tsx` becomes `texts`, the form that
  // `section` uses.
  const named = Object.entries(files).map(([file, load]) => ({ name: file.replace(/^.*\/|\.tsx$/g, ''), load }));
  const chosen = named.filter(({ name }) => !wanted || wanted.includes(name));
  sections = await Promise.all(chosen.map(async ({ name, load }) => ({ name, Section: (await load()).default })));

  scrollWithMouse();
  appRouter.go(homeRoute);
  followInBrowserHistory(appRouter);
  createRoot(document.getElementById('root') as HTMLElement).render(
    <>
      <NavigatorView
        navigator={appRouter}
        pages={new Map([page(homeRoute, Sections)])}
        failedPage="This page failed."
      />
      <ToastLayer />
      <DebugOverlay />
    </>,
  );
}
