import { type ReactNode, useEffect } from 'react';
import { useValue } from '../../../common/signals';
import { useTexts } from '../../../l10n/texts';
import styles from './Options.module.css';
import type { OptionList } from './option-list';

interface OptionsProps<Option> {
  list: OptionList<Option>;
  children(options: readonly Option[]): ReactNode;
}

/** A place for what a tool offers, which also tells that it is on its way or didn't come. */
export function Options<Option>({ list, children }: OptionsProps<Option>) {
  const texts = useTexts();
  const state = useValue(list.state);
  useEffect(() => void list.load(), [list]);
  if (state.kind === 'loaded') return children(state.value);
  if (state.kind === 'loading') return <div className={styles.spinner} role="status" aria-label={texts.loading} />;
  return (
    <button className={styles.retry} onClick={() => void list.load()}>
      {texts.tryAgain}
    </button>
  );
}
