import { memo, useEffect, useMemo, useState } from 'react';
import { loadedValue } from '../../../../common/load-state';
import { useValue } from '../../../../common/signals';
import { acceptTap } from '../../../../common/tap';
import { type DrawModel, isSameTemplate } from '../../../../data/draw-model';
import type { HomeTabModel } from '../../../../data/home-config';
import { fixedTexts } from '../../../../l10n/fixed-texts';
import { useTexts } from '../../../../l10n/texts';
import { NearBox } from '../../../../ui/NearBox';
import { PagedTabBody } from '../../../../ui/PagedTabBody';
import { TabStrip } from '../../../../ui/TabStrip';
import { type HomeContent, homeCatalog } from '../../../catalog';
import { CoverView, stillCoverOf, TemplateLogo } from '../../../templates';
import type { ResultPageState } from '../../result/page-state';
import { favorites, loadFavorites } from '../favorites';
import { drawInStyle } from '../follow-ups/more-style';
import styles from './StyleTabs.module.css';
import { firstTabFor, type StyleTab, styleTabsFor } from './style-tabs';

interface StyleTabsProps {
  page: ResultPageState;
  content: HomeContent;
  group: HomeTabModel | undefined;
  /** What the picture in front was drawn with. */
  current: DrawModel;
}

export function StyleTabs({ page, content, group, current }: StyleTabsProps) {
  const texts = useTexts();
  const liked = useValue(favorites);
  const recommended = useValue(homeCatalog.recommended);
  const [chosen, choose] = useState<string>();
  useEffect(() => void loadFavorites(), []);

  const { template } = page.extra.values;
  const tabs = useMemo(() => {
    const pool = loadedValue(recommended) ?? [];
    return styleTabsFor(template, { content, group, favorites: liked, recommended: pool }, texts);
  }, [template, content, group, liked, recommended, texts]);
  if (!tabs.length) return null;
  const known = tabs.findIndex(({ name }) => name === chosen);
  const selected = known < 0 ? firstTabFor(template, tabs) : known;
  const select = (index: number) => choose(tabs[index]?.name);
  const pinned = tabs.filter(({ kind }) => kind === 'favorites' || kind === 'special').length;
  const titles = tabs.map(({ kind, title }) =>
    kind === 'favorites' ? (
      <img key={kind} src="/assets/images/ic_favorite_yes.png" alt={fixedTexts.favorite} />
    ) : (
      title
    ),
  );

  return (
    <>
      <div className={styles.tabs}>
        {pinned > 0 && <TabStrip tabs={titles.slice(0, pinned)} selected={selected} onSelect={select} mark="pill" />}
        <TabStrip
          tabs={titles.slice(pinned)}
          selected={selected - pinned}
          onSelect={(index) => select(index + pinned)}
          mark="pill"
        />
      </div>
      <div className={styles.pages}>
        <PagedTabBody
          page={selected}
          onPage={select}
          pages={tabs.map((tab) => (
            <Cards
              key={tab.name}
              page={page}
              tab={tab}
              current={tab.models.findIndex((model) => isSameTemplate(model, current))}
            />
          ))}
        />
      </div>
    </>
  );
}

interface CardsProps {
  page: ResultPageState;
  tab: StyleTab;
  /** The place of the style that the picture in front has. */
  current: number;
}

/** There may be hundreds, which are drawn anew only when they change. */
const Cards = memo(({ page, tab: { kind, models, isWide }, current }: CardsProps) => {
  const prefersMoreStyle = kind === 'usual' || kind === 'recommended';
  return (
    <div
      className={styles.cards}
      data-wide={isWide || undefined}
      onScroll={({ currentTarget: list }) => list.toggleAttribute('data-scrolled', list.scrollTop >= 1)}
    >
      {models.map((template, index) => (
        <button
          // biome-ignore lint/suspicious/noArrayIndexKey: a tab may hold a template twice
          key={index}
          aria-label={template.name}
          aria-current={index === current || undefined}
          onClick={() => acceptTap() && void drawInStyle(page, template)}
        >
          <NearBox className={styles.cover}>
            <CoverView cover={stillCoverOf(template, { prefersMoreStyle })} />
            <TemplateLogo template={template} />
          </NearBox>
        </button>
      ))}
    </div>
  );
});
