import { createRoot } from 'react-dom/client';
import { en } from '../src/l10n/en';
import { type Section, showSections } from './show-sections';
import styles from './views.module.css';

// Every shared view in every state.
//   /dev/views.html?section=buttons&locale=de     one section, in German
//   /dev/views.html?locale=stress                 all texts twice as long
//   /dev/views.html?width=360,412,430             phones side by side
// A section is a file in dev/sections whose default export is a component made of <State name="…">.

const query = new URLSearchParams(location.search);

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

const isStress = query.get('locale') === 'stress';
if (isStress) stretchTexts();

const widths = query.get('width')?.split(',');
if (widths) createRoot(document.getElementById('root') as HTMLElement).render(<Phones widths={widths} />);
else await showSections(import.meta.glob<Section>('./sections/*.tsx'), isStress ? 'en' : undefined);
