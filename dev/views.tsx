import { createRoot } from 'react-dom/client';
import { en } from '../src/l10n/en';
import { showTextsIn, type TableName } from '../src/l10n/texts';
import { NavigatorView } from '../src/navigation/NavigatorView';
import { page } from '../src/navigation/page-table';
import { appRouter, homeRoute } from '../src/navigation/routes';
import { DebugOverlay } from '../src/ui/DebugOverlay';
import '../src/ui/theme.css';
import { ToastLayer } from '../src/ui/toasts';
import styles from './views.module.css';

// Every shared view in every state.
//   /dev/views.html?section=buttons&locale=de     one section, in German
//   /dev/views.html?locale=stress                 all texts twice as long
//   /dev/views.html?width=360,412,430             phones side by side
// A section is a file in dev/sections whose default export is a component made of <State name="…">.

const files = import.meta.glob<{ default: () => React.ReactNode }>('./sections/*.tsx');
const query = new URLSearchParams(location.search);

async function loadSections(wanted = query.get('section')?.split(',')) {
  const named = Object.entries(files).map(([file, load]) => ({ name: file.replace(/^.*\/|\.tsx$/g, ''), load }));
  const chosen = named.filter(({ name }) => !wanted || wanted.includes(name));
  return Promise.all(chosen.map(async ({ name, load }) => ({ name, Section: (await load()).default })));
}

function Views() {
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

function Phones({ widths }: { widths: readonly string[] }) {
  query.delete('width');
  return (
    <div className={styles.phones}>
      {widths.map((width) => (
        <iframe key={width} title={`${width} wide`} src={`?${query}`} width={width} />
      ))}
    </div>
  );
}

/** Makes every English text twice as long: what fits now fits in any language. */
function stretchTexts(): void {
  const table = en as Record<string, unknown>;
  for (const [key, text] of Object.entries(table)) {
    if (key === 'localeName') continue;
    const twice = (words: unknown) => `${words} ${words}`;
    table[key] = typeof text === 'function' ? (...values: unknown[]) => twice(text(...values)) : twice(text);
  }
}

const locale = query.get('locale') ?? 'en';
if (locale === 'stress') stretchTexts();
else await showTextsIn(locale as TableName);

const widths = query.get('width');
const sections = widths ? [] : await loadSections();
appRouter.go(homeRoute);
createRoot(document.getElementById('root') as HTMLElement).render(
  widths ? (
    <Phones widths={widths.split(',')} />
  ) : (
    <>
      <NavigatorView navigator={appRouter} pages={new Map([page(homeRoute, Views)])} failedPage="This page failed." />
      <ToastLayer />
      <DebugOverlay />
    </>
  ),
);
