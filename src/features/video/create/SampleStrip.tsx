import { useEffect, useState } from 'react';
import { appLogWarning } from '../../../common/logger';
import { once } from '../../../common/once';
import { useTexts } from '../../../l10n/texts';
import { isLowEndDevice } from '../../../media/low-end';
import { PooledVideoPreview } from '../../../media/players/PooledVideoPreview';
import type { VideoTemplateItem } from '../../../net/api/answers';
import { fetchVideoTemplates } from '../../../net/api/lists';
import { AppImage } from '../../../ui/AppImage';
import { PlaceholderShimmer } from '../../../ui/PlaceholderShimmer';
import styles from './SampleStrip.module.css';

const loadSamples = once(() => fetchVideoTemplates());

/** Nothing while they are on their way. */
function useSamples(): readonly VideoTemplateItem[] | undefined {
  const [samples, setSamples] = useState<readonly VideoTemplateItem[]>();
  useEffect(() => {
    loadSamples().then(setSamples, (error) => {
      appLogWarning('There are no samples', error);
      setSamples([]);
    });
  }, []);
  return samples;
}

function SampleMedia({ videoUrl, imageUrl }: VideoTemplateItem) {
  if (!videoUrl.includes('.mp4')) return <AppImage source={videoUrl} className={styles.media} />;
  const still = <AppImage source={imageUrl} className={styles.still} />;
  if (isLowEndDevice()) return <div className={styles.media}>{still}</div>;
  return <PooledVideoPreview source={videoUrl} placeholder={still} className={styles.media} />;
}

const skeleton = ['a', 'b', 'c', 'd', 'e'].map((key) => (
  <div key={key} className={styles.card}>
    <div className={styles.media}>
      <PlaceholderShimmer />
    </div>
    <div className={styles.line}>
      <PlaceholderShimmer />
    </div>
  </div>
));

/** Clips worth a try, to swipe through; a tap hands out the sentence that one was made from. */
export function SampleStrip({ onChoose }: { onChoose: (prompt: string) => void }) {
  const texts = useTexts();
  const samples = useSamples();
  if (samples?.length === 0) return null;
  return (
    <section className={styles.samples}>
      <h2>{texts.tryPresets}</h2>
      <div className={styles.strip}>
        {samples?.map((sample) => (
          <button key={sample.name} className={styles.card} onClick={() => onChoose(sample.prompt)}>
            <SampleMedia {...sample} />
            <span className={styles.name}>{sample.name}</span>
          </button>
        )) ?? skeleton}
      </div>
    </section>
  );
}
