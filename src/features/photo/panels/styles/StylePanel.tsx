import { useEffect, useRef, useState } from 'react';
import { loadedValue } from '../../../../common/load-state';
import { computed, effect, useValue } from '../../../../common/signals';
import { acceptTap } from '../../../../common/tap';
import { useTexts } from '../../../../l10n/texts';
import { haptics } from '../../../../platform/haptics';
import { homeCatalog } from '../../../catalog';
import type { ResultPageState } from '../../result/page-state';
import { PullSheet } from '../sheets/PullSheet';
import { panelRest } from '../sheets/page-under';
import styles from './StylePanel.module.css';
import { StyleTabs } from './StyleTabs';
import { groupOf, hasMoreStyles } from './style-tabs';

/** Other styles for the photo: a sheet that rests at the lower edge of the page and is pulled up from there. */
export function StylePanel({ page }: { page: ResultPageState }) {
  const texts = useTexts();
  const { values, origin } = page.extra;
  const [current] = useState(() => computed(() => (page.results.selected.value?.draw.value.values ?? values).template));
  const template = useValue(current);
  const isOpen = useValue(page.sheet) === 'styles';
  const content = loadedValue(useValue(homeCatalog.content));
  const group = content && groupOf(content, origin.groupId);
  if (!content || !hasMoreStyles(template, { content, group })) return null;

  function turn(): void {
    if (!acceptTap()) return;
    haptics.light();
    page.sheet.value = page.sheet.peek() === 'styles' ? undefined : 'styles';
  }

  return (
    <PullSheet page={page} name="styles" label={texts.moreStyles} rest={panelRest} className={styles.panel}>
      <button className={styles.header} onClick={turn}>
        <Arrow page={page} />
        {texts.moreStyles}
      </button>
      <div className={styles.tabs} inert={!isOpen}>
        <StyleTabs page={page} content={content} group={group} current={template} />
      </div>
    </PullSheet>
  );
}

/** Shows where the panel goes at a tap. */
function Arrow({ page: { covered } }: { page: ResultPageState }) {
  const image = useRef<HTMLImageElement>(null);
  useEffect(
    () =>
      effect(() => {
        image.current?.style.setProperty('rotate', `${180 * covered.value}deg`);
      }),
    [covered],
  );
  return <img ref={image} src="/assets/images/ic_arrow_up.png" alt="" />;
}
