import { type ReactNode, useEffect, useState } from 'react';
import type { LoadState } from '../../common/load-state';
import { loadedValue } from '../../common/load-state';
import { appLogError } from '../../common/logger';
import { type ReadonlySignal, useValue } from '../../common/signals';
import { acceptTap } from '../../common/tap';
import { CanvasView } from '../../editor/CanvasView';
import { PhotoBox } from '../../editor/PhotoBox';
import { useTexts } from '../../l10n/texts';
import { usePageState } from '../../navigation/NavigatorView';
import type { PageProps } from '../../navigation/route';
import type { imageEditorRoute } from '../../navigation/routes';
import { appTab } from '../../platform/app-tab';
import { haptics } from '../../platform/haptics';
import { track } from '../../tracking/events';
import { AppImage } from '../../ui/AppImage';
import { BackAppBar } from '../../ui/BackAppBar';
import { showChoiceSheet } from '../../ui/choices';
import { showLoadingDialog, waitFor } from '../../ui/dialogs';
import { LoadingStars } from '../../ui/LoadingStars';
import { TabStrip } from '../../ui/TabStrip';
import { showToast } from '../../ui/toasts';
import styles from './DecoratePage.module.css';
import { DecorateState, noPack } from './decorate-state';
import { decorateServices } from './services';

/** A photo gets a frame and stickers; gives the file that comes of it. */
export function DecoratePage({ extra, close }: PageProps<typeof imageEditorRoute>) {
  const texts = useTexts();
  const state = usePageState(() => new DecorateState(extra, decorateServices));
  const photo = useValue(state.editor.photo);
  const work = useValue(state.work);
  const [tab, setTab] = useState(0);
  const { modelId } = extra;
  usePageState(() => appTab.askBeforeLeaving(() => state.editor.photo.peek().kind === 'loaded'));

  useEffect(() => track('AIDAUuser_TemplateEditor_start', { model_id: modelId }), [modelId]);

  async function save(): Promise<void> {
    if (!(await waitFor(state.whenDressed()))) return;
    // It also keeps fingers, and the way back, from what is being saved.
    const uncover = showLoadingDialog({ backAllowed: false });
    try {
      const decoration = await state.save();
      uncover();
      track('AIDAUuser_TemplateEditor_save', { model_id: modelId });
      close(decoration);
    } catch (error) {
      uncover();
      appLogError('The decorated picture was not saved', error);
      showToast(texts.saveFailed);
    }
  }

  async function mayLeave(): Promise<boolean> {
    if (photo.kind !== 'loaded') return true;
    const choice = await showChoiceSheet([texts.saveDesign, texts.discardChanges]);
    if (choice === 1) await save();
    return choice === 2;
  }

  const done = (
    <button
      className={styles.done}
      disabled={photo.kind !== 'loaded'}
      onClick={() => {
        if (!acceptTap()) return;
        haptics.light();
        void save();
      }}
    >
      {texts.done}
    </button>
  );
  return (
    <div className={styles.page}>
      <BackAppBar className={styles.bar} actions={done} onBack={mayLeave} />
      <main className={styles.photo} aria-busy={work !== undefined}>
        <PhotoBox photo={state.editor.photo}>
          <CanvasView canvas={state.editor} name={texts.decorate} />
        </PhotoBox>
        {work === 'placing' && (
          <div className={styles.veil}>
            <LoadingStars />
          </div>
        )}
      </main>
      <footer className={styles.panel}>
        <div className={styles.lists}>{tab === 0 ? <Packs state={state} /> : <Stickers state={state} />}</div>
        <TabStrip
          className={styles.tabs}
          tabs={[texts.templateLabel, texts.sticker]}
          selected={tab}
          onSelect={setTab}
          mark="short"
        />
      </footer>
    </div>
  );
}

interface ListProps<T> {
  items: ReadonlySignal<LoadState<readonly T[]>>;
  children(items: readonly T[]): ReactNode;
}

function List<T>({ items, children }: ListProps<T>) {
  const texts = useTexts();
  const state = useValue(items);
  if (state.kind === 'loading') return <LoadingStars />;
  const list = loadedValue(state) ?? [];
  if (!list.length) return <p className={styles.empty}>{texts.noData}</p>;
  return (
    <div className={styles.list} data-scrolls>
      {children(list)}
    </div>
  );
}

function Packs({ state }: { state: DecorateState }) {
  const texts = useTexts();
  const chosen = useValue(state.chosen);
  const work = useValue(state.work);
  return (
    <List items={state.packs}>
      {(packs) => (
        <>
          <button
            className={styles.cell}
            aria-label={texts.original}
            aria-pressed={chosen === noPack}
            onClick={() => void state.choose(undefined)}
          >
            <img src="/assets/images/ic_image_none.png" width={28} alt="" />
          </button>
          {packs.map((pack) => (
            <button
              key={pack.code}
              className={styles.cell}
              aria-label={pack.name}
              aria-pressed={chosen === pack.code}
              aria-busy={(chosen === pack.code && work === 'fetching') || undefined}
              onClick={() => void state.choose(pack)}
            >
              <AppImage source={pack.coverImageUrl} />
            </button>
          ))}
        </>
      )}
    </List>
  );
}

function Stickers({ state }: { state: DecorateState }) {
  const coming = useValue(state.coming);
  return (
    <List items={state.stickers}>
      {(stickers) =>
        stickers.map((sticker) => (
          <button
            key={sticker.code}
            className={styles.cell}
            aria-label={sticker.code}
            aria-busy={coming.includes(sticker) || undefined}
            onClick={() => {
              if (!acceptTap()) return;
              haptics.light();
              void state.addSticker(sticker);
            }}
          >
            <AppImage source={sticker.imageUrl} fit="contain" />
          </button>
        ))
      }
    </List>
  );
}
