import { type CSSProperties, startTransition, type UIEvent, useEffect, useRef, useState } from 'react';
import { systemClock } from '../../common/clock';
import { useValue } from '../../common/signals';
import { acceptTap } from '../../common/tap';
import type { DrawModel } from '../../data/draw-model';
import { featureAreaOf, featureAreaOfTab } from '../../data/feature-area';
import type { HomeTabModel } from '../../data/home-config';
import { useTexts } from '../../l10n/texts';
import { intoColumns } from '../../ui/columns';
import { parseHexColor } from '../../ui/hex-color';
import { NearBox } from '../../ui/NearBox';
import { atLeisure } from '../../ui/turns';
import { templateUses } from '../catalog';
import { featureAreaLabel, feedCardAspectRatio, TemplateCoverCard, usesLabel } from '../templates';
import styles from './PresetPreviewPage.module.css';
import type { PresetPreview, PreviewEntry } from './preset-preview';

/** Starts a template: the page's own, or one of those below it. */
export type UseTemplate = (
  template: DrawModel,
  section: HomeTabModel,
  options: { isFromGroup: boolean; onUse: () => void },
) => void;

interface PresetPreviewPageProps {
  entry: PreviewEntry;
  preview: PresetPreview;
  use: UseTemplate;
  isFront: boolean;
}

/** From here on the cover is out of sight, and a bar has the name. */
const topHeight = 400;
/** So many more of the other templates appear as the user gets near to their end. */
const step = 6;

export function PresetPreviewPage({ entry, preview, use, isFront }: PresetPreviewPageProps) {
  const { section, template } = entry;
  const texts = useTexts();
  const page = useRef<HTMLDivElement>(null);
  const [isNearTop, setNearTop] = useState(true);
  /** How many of the section's other templates are there. */
  const [count, setCount] = useState(0);
  useEffect(() => {
    if (!isFront) return;
    // Whoever leafs on needs neither those below nor a home page that follows.
    let stop = systemClock.after(500, () => {
      stop = atLeisure(() => {
        preview.rest();
        startTransition(() => setCount((now) => now || step));
      });
    });
    return () => stop();
  }, [isFront, preview]);

  function follow({ currentTarget: { scrollTop, scrollHeight, clientHeight } }: UIEvent): void {
    setNearTop(scrollTop <= topHeight);
    const isNearEnd = scrollHeight - scrollTop < 3 * clientHeight;
    if (isNearEnd && count < section.models.length) setCount(count + step);
  }

  function start(chosen: DrawModel, isFromGroup: boolean): void {
    if (acceptTap()) use(chosen, section, { isFromGroup, onUse: () => preview.use() });
  }
  const look = {
    '--color': parseHexColor(template.coverPrimaryColor),
    '--ratio': feedCardAspectRatio(section.layout),
  } as CSSProperties;

  return (
    <article className={styles.sheet} style={look}>
      <div ref={page} className={styles.page} onScroll={follow}>
        <header className={styles.header}>
          <div className={styles.stage}>
            <div ref={isFront && isNearTop ? preview.cover : undefined} className={styles.cover}>
              <TemplateCoverCard template={template} />
            </div>
          </div>
          <h2>{template.name}</h2>
          <p>{featureAreaLabel(featureAreaOf(template), texts)}</p>
          <UseCount id={template.id} />
          <button onClick={() => start(template, false)}>{texts.usePreset}</button>
        </header>
        <h3 className={styles.title}>{texts.moreStyles}</h3>
        {count > 0 ? (
          <Others entry={entry} count={count} onTap={(other) => start(other, true)} />
        ) : (
          <div className={styles.room} />
        )}
      </div>
      <div
        className={styles.bar}
        data-shown={!isNearTop || undefined}
        onClick={() => page.current?.scrollTo({ top: 0, behavior: 'smooth' })}
      >
        {template.name}
      </div>
    </article>
  );
}

function UseCount({ id }: { id: number }) {
  const texts = useTexts();
  const [uses] = useState(() => templateUses.of(id));
  const count = useValue(uses);
  return (
    <small className={styles.uses} data-shown={count.kind === 'loaded' || undefined}>
      {usesLabel(count, texts)}
    </small>
  );
}

interface OthersProps {
  entry: PreviewEntry;
  count: number;
  onTap: (template: DrawModel) => void;
}

/** The first of the section's other templates. */
function Others({ entry: { section, index }, count, onTap }: OthersProps) {
  const texts = useTexts();
  const others = section.models.filter((_, place) => place !== index);
  const columns = intoColumns(others.slice(0, count), 2, ({ ratio }) => ratio);
  return (
    <>
      {others.length === 0 && <p className={styles.empty}>{texts.emptyLabel}</p>}
      <div className={styles.others}>
        {columns.map((column, side) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a column is known by its side
          <div key={side}>
            {column.map((template, place) => (
              <button
                // biome-ignore lint/suspicious/noArrayIndexKey: a section may hold a template twice
                key={place}
                style={{ '--ratio': template.ratio } as CSSProperties}
                onClick={() => onTap(template)}
              >
                <NearBox className={styles.tile}>
                  <TemplateCoverCard template={template} />
                </NearBox>
                <strong>{template.name}</strong>
                <small>{featureAreaLabel(featureAreaOfTab(section), texts)}</small>
              </button>
            ))}
          </div>
        ))}
      </div>
    </>
  );
}
