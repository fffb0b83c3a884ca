import { acceptTap } from '../../common/tap';
import type { HomeTabModel } from '../../data/home-config';
import { useTexts } from '../../l10n/texts';
import { AppImage } from '../../ui/AppImage';
import type { HomeContent } from '../catalog';
import { stillCoverOf } from '../templates';
import styles from './ToolsGrid.module.css';
import { largeTools, openHomeTool, smallTools } from './tools';

interface Preview {
  /** The window of the tile's drawing through which it is seen. */
  place: 'left' | 'right' | 'clip';
  source: string | undefined;
  /** Stands in its place when there is none, or until it has come. */
  instead: string;
}

const tabNamed = (tabs: readonly HomeTabModel[], wanted: string, least: number) =>
  tabs.find(({ name, models }) => name.toLowerCase() === wanted && models.length >= least)?.models ?? [];

/** The pictures on the large tiles: what is new among the photo styles, what is liked among the clips. */
export function previewsOf({
  tabs,
  aiVideoTabs,
}: Pick<HomeContent, 'tabs' | 'aiVideoTabs'>): Record<string, Preview[]> {
  const [, second, third] = tabNamed(tabs, 'new', 3);
  const [clip] = tabNamed(aiVideoTabs, 'trend', 1);
  return {
    aiPhoto: [
      { place: 'left', source: second && stillCoverOf(second).picture, instead: 'ic_main_photo_1.webp' },
      { place: 'right', source: third && stillCoverOf(third).picture, instead: 'ic_main_photo_2.webp' },
    ],
    aiVideo: [{ place: 'clip', source: clip?.originalUrl ?? clip?.videoCoverUrl, instead: 'ic_main_photo_1.webp' }],
  };
}

/** The five tools that the app is known for, two of them large. */
export function ToolsGrid({ content }: { content: HomeContent }) {
  const texts = useTexts();
  const previews = previewsOf(content);
  return (
    <section className={styles.tools}>
      {largeTools.map((tool) => (
        <button
          key={tool.name}
          className={styles.large}
          data-tool={tool.name}
          onClick={() => acceptTap() && openHomeTool(tool)}
        >
          {previews[tool.name]?.map((preview) => (
            <PreviewPicture key={preview.place} {...preview} />
          ))}
          <img src={`/assets/images/${tool.icon}`} alt="" />
          <small aria-hidden>{texts.newLabel}</small>
          <span>{texts[tool.label]}</span>
        </button>
      ))}
      {smallTools.map((tool) => (
        <button key={tool.name} className={styles.small} onClick={() => acceptTap() && openHomeTool(tool)}>
          <img src={`/assets/images/${tool.icon}`} alt="" />
          <span>{texts[tool.label]}</span>
        </button>
      ))}
    </section>
  );
}

function PreviewPicture({ place, source, instead }: Preview) {
  const usual = <img src={`/assets/images/${instead}`} alt="" />;
  const box = `${styles.preview} ${styles[place]}`;
  return source ? (
    <AppImage source={source} className={box} placeholder={usual} failed={() => usual} />
  ) : (
    <div className={box}>{usual}</div>
  );
}
