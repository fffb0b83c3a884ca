import { useEffect, useState } from 'react';
import { loadedValue } from '../../common/load-state';
import { useValue } from '../../common/signals';
import { acceptTap } from '../../common/tap';
import type { HomeTabModel } from '../../data/home-config';
import { useTexts } from '../../l10n/texts';
import { track } from '../../tracking/events';
import { GradientButton, RoundIconButton } from '../../ui/buttons';
import { SheetFrame } from '../../ui/frames';
import { CloseIcon } from '../../ui/icons';
import { NearBox } from '../../ui/NearBox';
import { templateUses } from '../catalog';
import { TemplateCoverCard, usesLabel } from '../templates';
import { templatesFor } from './batch';
import { aiProfiles, loadProfiles } from './profiles';
import styles from './SetPage.module.css';
import { startSet } from './start';

/** All portraits of a set, and the way to one's own. */
export function SetPage({ set, close }: { set: HomeTabModel; close: () => void }) {
  const texts = useTexts();
  const profiles = useValue(aiProfiles);
  useEffect(loadProfiles, []);
  useEffect(() => track('NU_aiphoto_showset'), []);
  const gender = loadedValue(profiles)?.[0]?.gender;
  const count = templatesFor(gender ?? 'female', set.models).length;
  return (
    <SheetFrame className={styles.page}>
      <header>
        <RoundIconButton
          size={35}
          background="#ffffff26"
          name={texts.cancel}
          icon={<CloseIcon size={20} />}
          onTap={close}
        />
      </header>
      <div className={styles.scroller} data-scrolls>
        <span className={styles.chip}>{texts.photoCount(count)}</span>
        <h2>{set.localTabName ?? set.name}</h2>
        <Uses ids={set.models.map(({ id }) => id)} />
        <div className={styles.templates}>
          {set.models.map((template, place) => (
            <NearBox key={template.id} className={styles.template} atFirst={place < 6}>
              <TemplateCoverCard template={template} />
            </NearBox>
          ))}
        </div>
      </div>
      <footer>
        <GradientButton
          icon={<img src="/assets/images/ic_template.png" width={35} height={35} alt="" />}
          label={texts.start}
          onTap={() => acceptTap() && void startSet(set)}
        />
      </footer>
    </SheetFrame>
  );
}

/** How often the portraits of the set have been drawn; its place stays empty while that isn't known. */
function Uses({ ids }: { ids: readonly number[] }) {
  const texts = useTexts();
  const [total] = useState(() => templateUses.totalOf(ids));
  const uses = useValue(total);
  return (
    <p className={styles.uses} data-known={uses.kind === 'loaded' || undefined} aria-hidden={uses.kind !== 'loaded'}>
      {usesLabel(uses, texts)}
    </p>
  );
}
