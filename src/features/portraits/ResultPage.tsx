import { useEffect } from 'react';
import { loadedValue } from '../../common/load-state';
import { useValue } from '../../common/signals';
import { acceptTap } from '../../common/tap';
import { PhotoPages } from '../../editor/viewers/PhotoPages';
import { PhotoPager } from '../../editor/viewers/photo-pager';
import { shortDay } from '../../l10n/day';
import { useTexts } from '../../l10n/texts';
import { saveImageToGallery } from '../../media/saving';
import { usePageState } from '../../navigation/NavigatorView';
import type { PageProps } from '../../navigation/route';
import type { aiPhotoResultRoute } from '../../navigation/routes';
import { track } from '../../tracking/events';
import { BackAppBar } from '../../ui/BackAppBar';
import { RoundIconButton, SurfaceGradientButton } from '../../ui/buttons';
import { PageDots } from '../../ui/PageDots';
import { showIconToast, showToast } from '../../ui/toasts';
import { homeCatalog } from '../catalog';
import { openModelItem } from '../open';
import { portraitBatches } from './portrait-batches';
import styles from './ResultPage.module.css';

/** The finished portraits of a batch, to swipe through and to save. */
export function ResultPage({ extra: work }: PageProps<typeof aiPhotoResultRoute>) {
  const texts = useTexts();
  const { groupId, groupName, createdAt, photoPaths } = useValue(work.batch);
  const photos = photoPaths ?? [];
  const pager = usePageState(() => new PhotoPager());
  const current = useValue(pager.page);
  const content = useValue(homeCatalog.content);
  const set = loadedValue(content)?.aiPhotoTabs.find(({ tabId }) => tabId === groupId);
  const [first] = set?.models ?? [];
  useEffect(() => {
    void portraitBatches.markRead(work);
    void portraitBatches.mend(work);
  }, [work]);

  async function save(): Promise<void> {
    const photo = photos[current];
    if (!photo || !acceptTap()) return;
    track('NU_aiphoto_save');
    if (await saveImageToGallery(photo)) {
      showIconToast(texts.saveSuccessfully, { icon: '/assets/images/ic_notify_done.webp', tone: 'dark' });
    } else showToast(texts.saveFailed);
  }

  return (
    <main className={styles.page}>
      <BackAppBar title={`${current + 1}/${photos.length}`} />
      <div className={styles.stage}>
        <PhotoPages pager={pager} pages={photos.map((photo) => ({ id: photo, photo }))} />
        <div className={styles.dots}>
          <PageDots count={photos.length} current={current} />
        </div>
      </div>
      <footer className={styles.about}>
        <h2>{groupName}</h2>
        <p>
          {texts.creation} <time>{shortDay(createdAt, texts)}</time>
        </p>
        <div>
          <SurfaceGradientButton
            className={styles.again}
            label={texts.regeneratePack}
            veiled={!first}
            onTap={() => first && acceptTap() && openModelItem(first, { group: set })}
          />
          <RoundIconButton
            className={styles.save}
            size={60}
            name={texts.save}
            icon={<img src="/assets/images/ic_save.png" width={25} height={25} alt="" />}
            onTap={() => void save()}
          />
        </div>
      </footer>
    </main>
  );
}
