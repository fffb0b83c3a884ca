import { acceptTap } from '../../common/tap';
import { spotlightLayout } from '../../data/codes';
import type { DrawModel } from '../../data/draw-model';
import type { HomeTabModel } from '../../data/home-config';
import { useTexts } from '../../l10n/texts';
import { PageArgs, resultSourceArg } from '../../navigation/page-args';
import { track } from '../../tracking/events';
import { NearBox } from '../../ui/NearBox';
import { openTemplate } from '../open';
import { CoverView, stillCoverOf, TemplateLogo } from '../templates';
import styles from './lists.module.css';
import { TemplateTabs } from './TemplateTabs';

const isListed = ({ name, layout, models }: HomeTabModel) =>
  name !== 'Featured' && layout !== spotlightLayout && models.length > 0;

function openStyle(template: DrawModel): void {
  track('NU_filter_choosetype', { model_id: template.id });
  openTemplate(template, new PageArgs().set(resultSourceArg, 'list'));
}

/** All looks that a photo can take on. */
export function AiFiltersPage() {
  const texts = useTexts();
  return (
    <TemplateTabs
      title={texts.aiPhoto}
      tabsOf={({ aiFilterTabs }) => aiFilterTabs.filter(isListed)}
      grid={styles.styles}
      card={(template) => (
        <button aria-label={template.name} onClick={() => acceptTap() && openStyle(template)}>
          <NearBox className={styles.cover}>
            <CoverView cover={stillCoverOf(template, { prefersMoreStyle: true })} />
            <TemplateLogo template={template} />
          </NearBox>
        </button>
      )}
    />
  );
}
