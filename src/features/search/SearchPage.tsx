import { type FormEvent, useEffect, useRef, useState } from 'react';
import { loadedValue } from '../../common/load-state';
import { useValue } from '../../common/signals';
import { useTexts } from '../../l10n/texts';
import { usePageState } from '../../navigation/NavigatorView';
import type { PageProps } from '../../navigation/route';
import type { searchRoute } from '../../navigation/routes';
import { haptics } from '../../platform/haptics';
import { Results } from './Results';
import { Searching } from './Searching';
import styles from './SearchPage.module.css';
import { Start } from './Start';
import { Suggestions } from './Suggestions';
import { Origin, SearchPageState } from './search-page-state';
import { searchService } from './services';

/** Finds templates by words, also by half ones and wrong ones. */
export function SearchPage({ close }: PageProps<typeof searchRoute>) {
  const page = usePageState(() => new SearchPageState(searchService));
  return (
    <main className={styles.page}>
      <Header page={page} close={close} />
      <Body page={page} />
    </main>
  );
}

function Body({ page }: { page: SearchPageState }) {
  const state = useValue(page.state);
  if (state.kind === 'normal') return <Start page={page} />;
  if (state.kind === 'input') return <Suggestions page={page} />;
  if (state.kind === 'searching') return <Searching />;
  return <Results found={state} onUse={(template) => page.noteUse(template)} />;
}

function Header({ page, close }: { page: SearchPageState; close: () => void }) {
  const texts = useTexts();
  const text = useValue(page.text);
  const hotWords = useValue(searchService.hotWords);
  const [hint, setHint] = useState('');
  // It stays while others are loaded.
  const [next = hint] = loadedValue(hotWords) ?? [];
  if (next !== hint) setHint(next);
  const field = useRef<HTMLInputElement>(null);

  // Whoever comes back from a result wants to see the others, not the keyboard.
  useEffect(() => {
    if (page.state.peek().kind === 'normal') field.current?.focus({ preventScroll: true });
  }, [page]);

  /** The keyboard's own key sends the form, but never while it still composes a word. */
  function submit(event: FormEvent): void {
    event.preventDefault();
    field.current?.blur();
    void page.runSearch(Origin.keyboard);
  }

  function clear(): void {
    page.type('');
    field.current?.focus();
  }

  function search(): void {
    haptics.light();
    void page.runSearch(Origin.button, text.trim() ? text : hint);
  }

  return (
    <header className={styles.header}>
      <button className={styles.back} aria-label={texts.back} onClick={close}>
        <img src="/assets/images/ic_back.png" width={20} height={20} alt="" />
      </button>
      <form className={styles.field} onSubmit={submit}>
        <input
          ref={field}
          value={text}
          placeholder={hint}
          aria-label={texts.search}
          enterKeyHint="search"
          autoComplete="off"
          maxLength={100}
          onChange={({ target }) => page.type(target.value)}
        />
        {text && (
          <button type="button" className={styles.clear} aria-label={texts.clearAction} onClick={clear}>
            <img src="/assets/images/ic_search_clean.png" width={17} height={17} alt="" />
          </button>
        )}
      </form>
      <button className={styles.search} onClick={search}>
        {texts.search}
      </button>
    </header>
  );
}
