import { Fragment, type ReactNode, useState } from 'react';
import { useValue } from '../../common/signals';
import type { DrawModel } from '../../data/draw-model';
import type { HomeTabModel } from '../../data/home-config';
import { BackAppBar } from '../../ui/BackAppBar';
import { PagedTabBody } from '../../ui/PagedTabBody';
import { TabStrip } from '../../ui/TabStrip';
import { type HomeContent, homeCatalog } from '../catalog';
import { EmptyList } from './EmptyList';
import styles from './TemplateTabs.module.css';

interface TemplateTabsProps {
  title: string;
  tabsOf: (content: HomeContent) => readonly HomeTabModel[];
  /** Sets the columns and gaps of the cards. */
  grid: string | undefined;
  card: (template: DrawModel) => ReactNode;
}

/** A page that lists templates of one family, one tab beside the other. */
export function TemplateTabs({ title, tabsOf, grid, card }: TemplateTabsProps) {
  const content = useValue(homeCatalog.content);
  // What the user looks at doesn't change when newer tabs arrive.
  const [tabs, setTabs] = useState<readonly HomeTabModel[]>([]);
  const [page, setPage] = useState(0);
  if (!tabs.length && content.kind === 'loaded') {
    const found = tabsOf(content.value);
    if (found.length) setTabs(found);
  }
  return (
    <main className={styles.page}>
      <BackAppBar title={title} />
      {tabs.length === 0 && <EmptyList isLoading={content.kind === 'loading'} />}
      {tabs.length > 0 && (
        <>
          <TabStrip
            tabs={tabs.map(({ moreStyleTitle, localTabName, name }) => moreStyleTitle ?? localTabName ?? name)}
            selected={page}
            onSelect={setPage}
            mark="pill"
            className={styles.tabs}
          />
          <div className={styles.pages}>
            <PagedTabBody
              page={page}
              onPage={setPage}
              pages={tabs.map(({ models }, place) => (
                <div
                  // biome-ignore lint/suspicious/noArrayIndexKey: several tabs may have the same id
                  key={place}
                  className={`${styles.list} ${grid}`}
                >
                  {models.map((template, index) => (
                    <Fragment
                      // biome-ignore lint/suspicious/noArrayIndexKey: a tab may hold a template twice
                      key={index}
                    >
                      {card(template)}
                    </Fragment>
                  ))}
                </div>
              ))}
            />
          </div>
        </>
      )}
    </main>
  );
}
