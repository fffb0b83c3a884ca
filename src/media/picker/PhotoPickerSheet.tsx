import { startTransition, useEffect, useState } from 'react';
import { systemClock } from '../../common/clock';
import { useValue } from '../../common/signals';
import { useTexts } from '../../l10n/texts';
import { useMayLeave, usePageState } from '../../navigation/NavigatorView';
import { appAlbumId, type LibraryAccess } from '../../platform/photo-library';
import { hostWindow } from '../../platform/window';
import { track } from '../../tracking/events';
import { takesFiles } from '../../ui/dropped-files';
import { SheetFrame } from '../../ui/frames';
import { useContentSize } from '../../ui/layout';
import { PagedTabBody } from '../../ui/PagedTabBody';
import { TabStrip } from '../../ui/TabStrip';
import { AlbumTab } from './AlbumTab';
import { AppAlbumTab } from './AppAlbumTab';
import { ChosenPhotos } from './ChosenPhotos';
import { MainTab } from './MainTab';
import styles from './PhotoPickerSheet.module.css';
import { isGiven, PhotoPicker, type PhotoRequest } from './photo-picker';
import type { PickedPhoto } from './picked-photo';

interface PhotoPickerSheetProps {
  request: PhotoRequest;
  access: LibraryAccess;
  height: number;
  close: (photos: PickedPhoto[]) => void;
}

type Tab = 'albums' | 'recent' | 'creations';

export function PhotoPickerSheet({ request, access, height, close }: PhotoPickerSheetProps) {
  const picker = usePageState(() => new PhotoPicker(request, access, close));
  const { size } = useContentSize();
  const room = size.height - hostWindow.metrics().insets.top - 54;
  return (
    <SheetFrame className={styles.sheet}>
      <div
        className={styles.content}
        style={{ height: Math.min(height, room) }}
        {...takesFiles((files) => void picker.pickFiles(files))}
      >
        <TitleBar picker={picker} />
        {request.pair && <ChosenPhotos picker={picker} />}
        <Tabs picker={picker} />
      </div>
    </SheetFrame>
  );
}

function TitleBar({ picker }: { picker: PhotoPicker }) {
  const texts = useTexts();
  const { length } = useValue(picker.chosen);
  return (
    <header className={styles.titleBar}>
      <h2>{texts.choosePhoto}</h2>
      {picker.request.pair && (
        <button className={styles.next} disabled={length < picker.request.count} onClick={() => picker.finish()}>
          {texts.next}
        </button>
      )}
    </header>
  );
}

/** False while the sheet is still coming up, which leaves no time for what isn't seen yet. */
function useStands(): boolean {
  const [stands, setStands] = useState(false);
  useEffect(() => systemClock.after(400, () => startTransition(() => setStands(true))), []);
  return stands;
}

function Tabs({ picker }: { picker: PhotoPicker }) {
  const texts = useTexts();
  const hasAccess = isGiven(useValue(picker.access));
  const albums = useValue(picker.albums);
  const openAlbumId = useValue(picker.openAlbumId);
  const stands = useStands();
  const [chosen, setChosen] = useState<Tab>('recent');
  const hasCreations = albums.kind === 'loaded' && albums.value.some(({ id }) => id === appAlbumId);

  const tabs = [
    hasAccess && {
      name: 'albums' as const,
      label: (
        <span className={styles.albumLabel} data-open={openAlbumId !== undefined}>
          {texts.album}
          <img src="/assets/images/ic_arrow.png" width={12} height={12} alt="" />
        </span>
      ),
      view: stands && <AlbumTab picker={picker} />,
    },
    { name: 'recent' as const, label: texts.recent, view: <MainTab picker={picker} /> },
    hasAccess &&
      hasCreations && {
        name: 'creations' as const,
        label: texts.creation,
        view: stands && <AppAlbumTab picker={picker} />,
      },
  ].filter((tab) => tab !== false);
  const selected = Math.max(
    0,
    tabs.findIndex(({ name }) => name === chosen),
  );

  function show(index: number): void {
    const name = tabs[index]?.name ?? 'recent';
    picker.openAlbumId.value = undefined;
    if (name === 'creations' && name !== chosen) track('AInewuser_clickcreation');
    setChosen(name);
  }

  useMayLeave(() => {
    const isAlbumOpen = picker.openAlbumId.peek() !== undefined;
    picker.openAlbumId.value = undefined;
    return !isAlbumOpen;
  });

  return (
    <>
      <TabStrip
        className={styles.tabs}
        mark="short"
        tabs={tabs.map(({ label }) => label)}
        selected={selected}
        onSelect={show}
      />
      <div className={styles.pages}>
        <PagedTabBody page={selected} onPage={show} pages={tabs.map(({ view }) => view)} />
      </div>
    </>
  );
}
