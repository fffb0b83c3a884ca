import type { CSSProperties } from 'react';
import { useValue } from '../../common/signals';
import { acceptTap } from '../../common/tap';
import { EntrySource } from '../../data/codes';
import type { DrawModel } from '../../data/draw-model';
import { featureAreaOf } from '../../data/feature-area';
import type { HomeTabModel } from '../../data/home-config';
import { useTexts } from '../../l10n/texts';
import { entrySourceArg, PageArgs, resultSourceArg } from '../../navigation/page-args';
import { BackAppBar } from '../../ui/BackAppBar';
import { NearBox } from '../../ui/NearBox';
import { homeCatalog } from '../catalog';
import { openModelItem } from '../open';
import { featureAreaLabel, feedCardAspectRatio, TemplateCoverCard } from '../templates';
import { EmptyList } from './EmptyList';
import styles from './lists.module.css';

/** A tab that came without templates has them as soon as a newer configuration does. */
function useFilled(tab: HomeTabModel): HomeTabModel {
  const content = useValue(homeCatalog.content);
  if (tab.models.length || content.kind !== 'loaded') return tab;
  return content.value.tabs.find(({ tabId, models }) => tabId === tab.tabId && models.length) ?? tab;
}

/** All templates of one tab. */
export function GroupPage({ extra }: { extra: HomeTabModel }) {
  const texts = useTexts();
  const tab = useFilled(extra);
  const ratio = feedCardAspectRatio(tab.layout);
  const look = { '--ratio': ratio, '--shade': ratio > 1 ? '30%' : '50%' } as CSSProperties;

  function open(template: DrawModel): void {
    const args = new PageArgs().set(entrySourceArg, EntrySource.group).set(resultSourceArg, 'group');
    openModelItem(template, { args, group: tab });
  }

  return (
    <main className={styles.page}>
      <BackAppBar title={tab.localTabName ?? tab.name} />
      {tab.models.length === 0 ? (
        <EmptyList />
      ) : (
        <div className={styles.group} style={look}>
          {tab.models.map((template, index) => (
            <button
              // biome-ignore lint/suspicious/noArrayIndexKey: a tab may hold a template twice
              key={index}
              onClick={() => acceptTap() && open(template)}
            >
              <NearBox className={styles.cover} atFirst={index < 6}>
                <TemplateCoverCard template={template} alwaysMoves />
              </NearBox>
              <strong>{template.name}</strong>
              <small>{featureAreaLabel(featureAreaOf(template), texts)}</small>
            </button>
          ))}
        </div>
      )}
    </main>
  );
}
