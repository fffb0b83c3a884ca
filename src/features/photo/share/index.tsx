/*
 * Opens the share page over a result and ties it to the rest of the app. `openSharePage` takes the
 * selected entry, its file and its draw once, and builds from them the services that
 * `SharePageState` calls for clips, links, insets, saves and decorations. When the page closes, it
 * either leads home or lets an offer of notifications take its turn.
 */
import { appLogError } from '../../../common/logger';
import { appPrefs } from '../../../data/settings';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { untilSaved } from '../../../media/saving';
import { appRouter, imageEditorRoute } from '../../../navigation/routes';
import { fetchDrawShareLink } from '../../../net/api/drawing';
import { files } from '../../../platform/files';
import { screenCapture } from '../../../platform/screen-capture';
import { offerNotifications } from '../../../services/notifications';
import { showPopupRoute } from '../../../ui/dialogs';
import { showToast } from '../../../ui/toasts';
import { takeTurn } from '../../notices';
import type { ResultPageState } from '../result/page-state';
import { clipOf } from './clip-file';
import { drawInset } from './draw-inset';
import { SharePage } from './SharePage';
import { SharePageState } from './share-state';
import { trackClip, trackSharePage } from './track-share';

/** So long a link may take; then the next tap asks for it again. */
const patience = 10_000;

/** Shows the picture in front in the forms in which it can be shared. */
export async function openSharePage(page: ResultPageState): Promise<void> {
  const entry = page.results.selected.peek();
  const file = entry?.open.peek();
  // Nothing opens while no picture is selected or the selected one has no file yet.
  if (!entry || !file) return;
  const draw = entry.draw.peek();
  const { template, photo } = draw.values;
  const { id: drawId = '' } = draw;
  const place = entry.place.peek();
  trackSharePage(template);

  const open = () =>
    new SharePageState(
      entry,
      file,
      { drawnFrom: page.extra.drawnFrom, groupId: page.extra.origin.groupId },
      {
        clip: {
          // The draw's id and the place name the clip's file, so a second visit finds it there,
          // and `ShareClip` doesn't report it as made again.
          make: (options) => clipOf({ drawId, place, before: photo, after: file.shown }, options),
          hasSound: appPrefs.shareMusic.get,
          hear(news) {
            if (news === 'made') trackClip(template.id, 'made');
            else showToast(fixedTexts.createVideoFailed);
          },
        },
        // An answer without a link becomes empty text, because `pack` takes undefined as a sign to
        // stop.
        link: async () => (await fetchDrawShareLink(drawId, place, AbortSignal.timeout(patience))) ?? '',
        drawInset: () => drawInset(file.shown, photo),
        hearOfClip: () => trackClip(template.id, 'seen'),
        hearOfSave() {
          page.savedDraws.add(entry.ownDraw);
        },
        async decorate() {
          // The editor gets the entry's own file together with the artwork of last time, not the
          // decorated picture.
          const extra = { photo: file.path, artwork: entry.artwork, modelId: template.id };
          const made = await appRouter.push(imageEditorRoute, {}, extra);
          // Without a result, the earlier artwork and decoration stay as they are.
          if (!made) return;
          const earlier = entry.decorated.peek();
          entry.artwork = made.artwork;
          if (earlier) {
            // The earlier decoration may still be on its way to the gallery, so its file goes only
            // after that. Nobody waits for this, which is why a failure is just logged.
            const remove = untilSaved(earlier).then(() => files.remove(earlier));
            remove.catch((error) => appLogError('An old decoration is left', error));
          }
          return made.path;
        },
      },
    );

  // Here the user may well take a picture of the screen.
  screenCapture.dispose();
  const goesHome = await showPopupRoute((close) => <SharePage open={open} close={close} />, {
    barrierColor: 'transparent',
    duration: 300,
  });
  // The result can end while the page is open; then there is nothing to watch, to leave or to
  // offer.
  if (page.results.signal.aborted) return;
  screenCapture.watch();
  // The offer may have to wait for its turn, so it checks once more that the result is still
  // there.
  if (goesHome) page.goBack();
  else takeTurn(async () => page.results.signal.aborted || (await offerNotifications('afterSave')));
}
