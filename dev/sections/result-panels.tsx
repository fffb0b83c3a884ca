/*
 * Shows the panels around a finished picture on a trial page, without drawing anything first. The
 * outer component loads the home catalog and mounts `Trial` once the content is there. `Trial`
 * builds one page object from the query of the address, and from then on the panels and the
 * header's buttons work together through that object and its signals.
 */
import { useEffect, useState } from 'react';
import { useValue } from '../../src/common/signals';
import { homeCatalog } from '../../src/features/catalog';
import {
  changePhoto,
  FavoriteButton,
  ResultSheets,
  redraw,
  StylePanel,
  ToolColumn,
} from '../../src/features/photo/panels';
import { showHighResolutionGuide } from '../../src/features/photo/panels/guides/HighResolutionGuide';
import { trialResults } from '../../src/features/photo/panels/trial-results';
import type { ResultSheet } from '../../src/features/photo/result/page-state';

const sheets: ResultSheet[] = ['styles', 'settings', 'hd', 'edit', 'live'];
const photo = 'assets/images/history_sample36.jpg';

/** `&template=` chooses what was drawn, `&custom` lets its redraw ask for words. */
export default function ResultPanels() {
  const content = useValue(homeCatalog.content);
  // `void` drops the promise, since an effect may return nothing but a cleanup function.
  useEffect(() => void homeCatalog.load(), []);
  // `Trial` looks up its template a single time, as it mounts, so it has to wait for the catalog.
  return content.kind === 'loaded' && <Trial />;
}

function Trial() {
  // State is used to keep one page object for as long as the component is mounted; a new query
  // takes effect at the next mount.
  const [page] = useState(() => {
    const query = new URLSearchParams(location.search);
    // A missing `template` gives null and so 101, while an empty one is not null and becomes 0.
    const template = homeCatalog.templateById(Number(query.get('template') ?? 101));
    // Only the presence of `custom` counts, so `&custom=0` turns it on too. The spread copies the
    // template and leaves the catalog's own untouched.
    return trialResults({ ...template, supportCustom: query.has('custom') }, photo);
  });
  const entry = useValue(page.results.selected);
  // The picture rises by half of this: a lift of 200 moves it up by 100 px.
  const lift = useValue(page.lift);
  // Fades the tool column as it grows: 0.25 leaves an opacity of 0.75, and 1 hides it.
  const covered = useValue(page.covered);
  const template = entry?.draw.peek().values.template;
  return (
    <main style={{ position: 'fixed', inset: 0, overflow: 'hidden', background: 'var(--page)' }}>
      <img
        src={`/${photo}`}
        alt=""
        style={{ width: '100%', marginTop: 110, translate: `0 ${-lift / 2}px` }}
        onClick={() => {
          // Undefined stands for no sheet, so a tap on the picture closes the open one.
          page.sheet.value = undefined;
        }}
      />
      <div style={{ position: 'absolute', inset: '0 0 0 auto', opacity: 1 - covered }}>
        <ToolColumn page={page} />
      </div>
      <StylePanel page={page} />
      <ResultSheets page={page} />
      <header style={{ position: 'absolute', top: 0, display: 'flex', flexWrap: 'wrap', gap: 12 }}>
        {template && <FavoriteButton template={template} />}
        {sheets.map((name) => (
          <button
            key={name}
            onClick={() => {
              page.sheet.value = name;
            }}
          >
            {name}
          </button>
        ))}
        <button onClick={() => void redraw(page)}>redraw</button>
        <button onClick={() => void changePhoto(page)}>change photo</button>
        <button onClick={() => void showHighResolutionGuide()}>hd guide</button>
      </header>
    </main>
  );
}
