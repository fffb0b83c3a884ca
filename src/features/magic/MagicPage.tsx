import type { CSSProperties } from 'react';
import { useValue } from '../../common/signals';
import { acceptTap } from '../../common/tap';
import { CanvasView } from '../../editor/CanvasView';
import { PhotoBox } from '../../editor/PhotoBox';
import { fixedTexts } from '../../l10n/fixed-texts';
import { useTexts } from '../../l10n/texts';
import { usePageSignal, usePageState } from '../../navigation/NavigatorView';
import type { PageProps } from '../../navigation/route';
import { appRouter, type MagicExtra, magicConfigRoute, type magicRoute } from '../../navigation/routes';
import { haptics } from '../../platform/haptics';
import { track } from '../../tracking/events';
import { BackAppBar } from '../../ui/BackAppBar';
import { cutBehindOverlay, GenerateBar } from '../creation';
import { askForCut } from './CutPage';
import styles from './MagicPage.module.css';
import { brushWidths, discard, PhotoPainting, type Tool } from './painting';

const tools: readonly [tool: Tool, icon: string][] = [
  ['eraser', 'eraser'],
  ['lasso', 'ring'],
  ['brush', 'paint'],
];

function open({ photo, before }: MagicExtra): PhotoPainting {
  track('NU_MagicBrush_uploadpic');
  track('AIDAUuser_magicbrush_start');
  return new PhotoPainting(photo, before?.paint);
}

/** Lets the user paint over what the magic brush is to change. */
export function MagicPage({ extra, close }: PageProps<typeof magicRoute>) {
  const texts = useTexts();
  const page = usePageSignal();
  const painting = usePageState(() => open(extra));
  const { board } = painting;
  const cut = useValue(painting.cut);
  const isClose = useValue(board.isClose);

  async function goOn(): Promise<void> {
    if (!acceptTap()) return;
    const overlay = { page, message: fixedTexts.handling, least: 200, discard };
    const painted = await cutBehindOverlay(() => painting.write(), overlay);
    if (!painted) return;
    const { template, origin, isForCaller, before } = extra;
    if (before?.paint) {
      const { photo, size } = painted;
      return close({ ...before, photo, size, paint: { ...before.paint, ...painted.painting } });
    }
    const values = await appRouter.push(magicConfigRoute, {}, { template, origin, isForCaller, ...painted });
    if (values && !page.aborted) close(values);
  }

  async function crop(): Promise<void> {
    if (!cut || !acceptTap()) return;
    haptics.light();
    track('AIDAUuser_magicbrush_crop');
    const next = await askForCut(board, cut);
    if (next && !page.aborted) painting.cutTo(next);
  }

  return (
    <div className={styles.page}>
      <BackAppBar title={texts.magicBrush} />
      <main className={styles.area}>
        <PhotoBox photo={board.photo}>
          <div className={styles.canvas} onPointerDown={() => cut && track('AIDAUuser_magicbrush_maskdraw')}>
            <CanvasView canvas={board.canvas} name={fixedTexts.image} />
          </div>
        </PhotoBox>
        {cut && (
          <div
            className={styles.photo}
            style={{ '--ratio': (cut.right - cut.left) / (cut.bottom - cut.top) } as CSSProperties}
          >
            <button className={styles.crop} aria-label={texts.cropRatio} onClick={() => void crop()}>
              <img src="/assets/images/ic_crop_round.png" alt="" />
            </button>
          </div>
        )}
        {isClose && (
          <button className={styles.fit} onClick={() => board.canvas.zoomIn(1)}>
            <img src="/assets/images/ic_inpaint_fit.png" alt="" />
            {texts.fitScreen}
          </button>
        )}
        <BrushSample painting={painting} />
      </main>
      <Tools painting={painting} />
      <GenerateBar label={texts.next} veiled={false} onTap={() => void goOn()} />
    </div>
  );
}

function BrushSample({ painting }: { painting: PhotoPainting }) {
  const texts = useTexts();
  const width = useValue(painting.width);
  const isShown = useValue(painting.showsWidth);
  return (
    <div className={styles.sample} data-shown={isShown || undefined}>
      <span style={{ width, height: width }} />
      {texts.stroke}
    </div>
  );
}

function Tools({ painting }: { painting: PhotoPainting }) {
  const texts = useTexts();
  const { board } = painting;
  const chosen = useValue(painting.tool);
  const width = useValue(painting.width);
  const { kept } = useValue(board.strokes);
  const hasPhoto = useValue(painting.cut) !== undefined;
  const act = (what: () => void) => () => {
    haptics.light();
    what();
  };
  return (
    <section className={styles.tools}>
      <div className={styles.row}>
        <button aria-label={texts.undo} disabled={!kept.length} onClick={() => board.undo()}>
          <img src="/assets/images/ic_undo_left.png" alt="" />
        </button>
        <button aria-label={texts.clearAction} disabled={!kept.length} onClick={act(() => board.clear())}>
          <img src="/assets/images/ic_clear.png" alt="" />
        </button>
        <button aria-label={fixedTexts.invert} disabled={!hasPhoto} onClick={() => board.invert()}>
          <img src="/assets/images/ic_reverse.png" alt="" />
        </button>
      </div>
      <div className={styles.bar}>
        {tools.map(([tool, icon]) => (
          <button
            key={tool}
            className={styles.tool}
            aria-label={fixedTexts[tool]}
            aria-pressed={tool === chosen}
            onClick={act(() => painting.choose(tool))}
          >
            <span>
              <img src={`/assets/images/ic_${icon}_${tool === chosen ? 'selected' : 'normal'}.png`} alt="" />
            </span>
          </button>
        ))}
        {brushWidths.map((each, index) => (
          <button
            key={each}
            className={styles.dot}
            aria-label={`${fixedTexts.brushSize} ${each}`}
            aria-pressed={each === width - (width % 8)}
            onClick={act(() => painting.resize(each))}
          >
            <span style={{ '--size': (index + 5) * 8 } as CSSProperties} />
          </button>
        ))}
      </div>
    </section>
  );
}
