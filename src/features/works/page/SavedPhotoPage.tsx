/*
 * Shows the saved photos as pages to swipe through, with the details of the one in front below
 * them. The list belongs to the SavedPhotos object handed over by the caller, so what is deleted
 * or loaded here changes the caller's list, too. The pager's page is the one place that says which
 * photo is in front: from it follow the files to open, the details, the target of a deletion and
 * the moment to load more. Each page has its small copy above the photo until the viewer of that
 * page reports it as loaded. Once the list is empty, the page closes itself.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { appLogWarning } from '../../../common/logger';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import type { FeatureArea } from '../../../data/feature-area';
import { labTemplate } from '../../../data/lab-template';
import { PhotoPages } from '../../../editor/viewers/PhotoPages';
import { PhotoPager } from '../../../editor/viewers/photo-pager';
import type { PhotoViewer } from '../../../editor/viewers/photo-viewer';
import { shortDay } from '../../../l10n/day';
import { useTexts } from '../../../l10n/texts';
import type { SavedPhoto } from '../../../media/saved-photos';
import { usePageState } from '../../../navigation/NavigatorView';
import { PageArgs } from '../../../navigation/page-args';
import type { PageProps } from '../../../navigation/route';
import type { savedPhotoRoute } from '../../../navigation/routes';
import { photoLibrary } from '../../../platform/photo-library';
import { BackAppBar } from '../../../ui/BackAppBar';
import { RoundIconButton, SurfaceGradientButton } from '../../../ui/buttons';
import { useFlight } from '../../../ui/flight';
import { homeCatalog } from '../../catalog';
import { openTemplate } from '../../open';
import { featureAreaLabel } from '../../templates';
import { isSureToDelete } from '../delete-work';
import styles from './SavedPhotoPage.module.css';

/** The saved photos, one as large as the screen: to look at closely, to delete, to make another of the same kind. */
export function SavedPhotoPage({ extra: { saved, photo: first }, close }: PageProps<typeof savedPhotoRoute>) {
  const texts = useTexts();
  const state = useValue(saved.state);
  // Any state but 'ready' counts as no photos, so a reload that ends in 'refused' closes this page
  // as well.
  const photos = state.kind === 'ready' ? state.photos : [];
  // The photo is looked up by identity, not by id, so it has to be an object out of this very
  // list.
  const pager = usePageState(() => pagerAt(photos.indexOf(first)));
  const current = useValue(pager.page);
  const photo = photos[current];
  const files = useFilesNear(photos, current);
  const stage = useRef<HTMLDivElement>(null);
  // After a deletion the page number can lie past the end, and then photo is undefined; the first
  // one stands in for it here.
  useFlight(stage, photo ?? first, 'contain');
  const pages = useMemo(
    () =>
      photos.map(({ id, tile }, place) => ({
        id,
        photo: files.get(id),
        above: tile && <Still tile={tile} viewer={pager.viewerOf(place)} />,
      })),
    [photos, files, pager],
  );
  // With 40 photos the next ones are asked for from place 38 on, one swipe before the end. The
  // length is among the dependencies so that a longer or shorter list is checked again.
  useEffect(() => {
    if (current >= photos.length - 2) void saved.loadMore();
  }, [saved, current, photos.length]);
  // Deleting the last photo that is left leads here: the list becomes empty, and there is nothing
  // more to look at.
  useEffect(() => {
    if (!photos.length) close();
  }, [photos.length, close]);

  async function remove(): Promise<void> {
    // The order matters: the question is asked after the tap was accepted, and the deletion waits
    // for the answer. The photo is the one from the render in which the button was tapped, so a
    // list that changes while the question is open can't put another in its place.
    if (photo && acceptTap() && (await isSureToDelete(texts.confirmDeletePhoto))) await saved.remove(photo);
  }

  return (
    <div className={styles.page}>
      <BackAppBar
        title={texts.creation}
        actions={
          <RoundIconButton
            size={38}
            name={texts.deleteAction}
            icon={<img src="/assets/images/ic_profile_ashcan.png" width={22} alt="" />}
            onTap={remove}
          />
        }
      />
      <div ref={stage} className={styles.stage}>
        <PhotoPages pager={pager} pages={pages} />
      </div>
      {photo && <About photo={photo} />}
    </div>
  );
}

function pagerAt(place: number): PhotoPager {
  const pager = new PhotoPager();
  // indexOf gives -1 for a photo that isn't in the list; that becomes the first page.
  pager.page.value = Math.max(0, place);
  return pager;
}

/** Opens the photo in front and those beside it. */
function useFilesNear(photos: readonly SavedPhoto[], current: number): ReadonlyMap<string, File> {
  // The map is replaced by a larger copy, never changed in place, since the state and the memo of
  // the pages notice a new file by the map's identity.
  const [files, setFiles] = useState<ReadonlyMap<string, File>>(new Map());
  useEffect(() => {
    // At place 5 this takes 4, 5 and 6. The lower bound is held at 0, because slice would count a
    // -1 from the end and find nothing at the first photo.
    for (const { id } of photos.slice(Math.max(0, current - 1), current + 2)) {
      if (files.has(id)) continue;
      // A file still on its way isn't in the map, so another run of the effect may ask for it
      // again. The setter then keeps the file that came first, and returning the same map spares a
      // render.
      photoLibrary.file(id).then(
        (file) => setFiles((now) => (now.has(id) ? now : new Map(now).set(id, file))),
        (error) => appLogWarning(`The saved photo ${id} is gone`, error),
      );
    }
  }, [photos, current, files]);
  return files;
}

/** The small copy, until the photo itself is there. */
function Still({ tile, viewer }: { tile: string; viewer: PhotoViewer }) {
  // The attribute has to be undefined, not false, before loading is done: React would write false
  // out as text, and the attribute would be there.
  const isLoaded = useValue(viewer.photo).kind === 'loaded';
  return <img className={styles.still} data-gone={isLoaded || undefined} src={tile} alt="" />;
}

/** What has made the photo, and the way to more of that. */
function About({ photo: { madeBy } }: { photo: SavedPhoto }) {
  const texts = useTexts();
  // Right after a start the templates may still be on their way.
  useValue(homeCatalog.content);
  // The lab's template is compared by its id first and doesn't go through the catalogue. Without a
  // template the button is veiled and its tap leads nowhere.
  const template = madeBy?.modelId === labTemplate.id ? labTemplate : homeCatalog.templateById(madeBy?.modelId);
  return (
    <footer className={styles.about}>
      <h2 key={madeBy?.modelName}>{madeBy?.modelName}</h2>
      <p>
        <strong>{madeBy?.modelPosition && featureAreaLabel(madeBy.modelPosition as FeatureArea, texts)}</strong>
        <time>{madeBy?.createdAt && shortDay(Date.parse(madeBy.createdAt), texts)}</time>
      </p>
      <SurfaceGradientButton
        className={styles.again}
        label={texts.generateAgain}
        veiled={!template}
        onTap={() => template && acceptTap() && openTemplate(template, new PageArgs())}
      />
    </footer>
  );
}
