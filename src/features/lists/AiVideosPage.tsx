import { acceptTap } from '../../common/tap';
import type { DrawModel } from '../../data/draw-model';
import { useTexts } from '../../l10n/texts';
import { PageArgs, resultSourceArg } from '../../navigation/page-args';
import { NearBox } from '../../ui/NearBox';
import { openCreation } from '../open';
import { CoverView, clipCoverOf } from '../templates';
import styles from './lists.module.css';
import { TemplateTabs } from './TemplateTabs';

const openClip = (template: DrawModel) => openCreation(template, new PageArgs().set(resultSourceArg, 'list'));

/** All clips that can be made. */
export function AiVideosPage() {
  const texts = useTexts();
  return (
    <TemplateTabs
      title={texts.aiVideo}
      tabsOf={({ aiVideoTabs }) => aiVideoTabs}
      grid={styles.clips}
      card={(template) => (
        <button onClick={() => acceptTap() && openClip(template)}>
          <NearBox className={styles.cover}>
            <CoverView cover={clipCoverOf(template)} />
          </NearBox>
          <span>{template.name}</span>
        </button>
      )}
    />
  );
}
