/*
 * Carries out a tap on a share target. `pack` gathers the file, link and text for the shown form;
 * `shareTo` then saves the file, copies the text or lets `hand` pass the parcel to another app.
 * The platform's answer decides which toast appears and whether the share is tracked. An error on
 * the way is logged and answered with one toast.
 */
import { appLogError } from '../../../common/logger';
import { texts } from '../../../l10n/texts';
import { saveDrawnPicture, saveVideoToGallery } from '../../../media/saving';
import type { Path } from '../../../platform/files';
import { haptics } from '../../../platform/haptics';
import { type ShareResult, share } from '../../../platform/share';
import { waitFor } from '../../../ui/dialogs';
import { showSaveFailTip } from '../../../ui/tips';
import { showIconToast, showToast } from '../../../ui/toasts';
import type { SharePageState } from './share-state';
import { trackSaved, trackShared, trackShareTap } from './track-share';
import type { ShareTarget, ShareView } from './views';

const brand = 'Looking in the brell like WOW!!#VexaAI';
const invitation = 'Hey check this out! Turned my pic into an anime version. Pretty awesome, right?🌟📸 ';

/** What leaves the app. */
interface Parcel {
  file: Path;
  /** Empty when there is no page to link to. */
  link: string;
  text: string;
}

/** Saves what the page shows, or hands it to another app. Each tap is answered, but for a sheet that the user closes. */
export async function shareTo(target: ShareTarget, label: string, page: SharePageState): Promise<void> {
  try {
    const parcel = await pack(page);
    if (!parcel) return;
    // `return await` keeps the saving inside this `try`; with a plain `return`, a rejection would
    // get past the `catch`.
    if (target === 'save') return await save(page, parcel.file);
    trackShareTap(target, label, page);
    if (target === 'copy') {
      await share.copyText(parcel.text);
      haptics.light();
      return showIconToast(texts.value.copied);
    }
    const result = await hand(target, page, parcel);
    // Only `shared` is tracked; a download or a copy gets its toast but doesn't count.
    if (result === 'shared') trackShared(label, page);
    if (result === 'downloaded') showIconToast(texts.value.downloadedToShare, { duration: 3000 });
    if (result === 'copied') showIconToast(texts.value.copied);
  } catch (error) {
    appLogError('shareError:', error);
    showToast(texts.value.shareFailed);
  }
}

/** Gives nothing when there is nothing yet, or when the user doesn't want to wait for it. */
async function pack(page: SharePageState): Promise<Parcel | undefined> {
  const view = page.view.peek();
  // `hand` makes the same test to choose between link and file for Facebook, so the two have to
  // change together.
  const hasLink = view === 'compare' && page.kind !== 'diylab';
  const link = hasLink ? await waitFor(page.link()) : '';
  const file = await fileOf(view, page);
  // An empty link passes and undefined doesn't: the first means that there is no page to link to,
  // the second that the wait was given up. A test for truth would stop each form without a link.
  return file === undefined || link === undefined ? undefined : { file, link, text: invitation + link };
}

async function fileOf(view: ShareView, { kind, picture, decorated, clip, inset }: SharePageState) {
  const made = clip.state.peek();
  if (view === 'video') return made.kind === 'ready' ? made.path : undefined;
  // This comparison exists only on the screen so far, so a file with the inset has to be drawn
  // first.
  if (view === 'compare' && kind === 'diylab') return waitFor(inset());
  return view === 'decorate' ? (decorated.peek() ?? picture) : picture;
}

async function save(page: SharePageState, file: Path): Promise<void> {
  haptics.light();
  const isClip = page.view.peek() === 'video';
  const isSaved = await (isClip ? saveVideoToGallery(file) : saveDrawnPicture(file, page.template));
  if (isSaved) {
    // A saved clip doesn't count as a saved picture, so the result page isn't told of it.
    if (!isClip) page.hearOfSave();
    trackSaved(page);
    showIconToast(texts.value.savedSuccessfully);
  } else if (isClip) await showSaveFailTip();
  else showIconToast(texts.value.saveFailed, { duration: 2500 });
}

async function hand(
  target: Exclude<ShareTarget, 'save' | 'copy'>,
  { view, kind }: SharePageState,
  { file, link, text }: Parcel,
): Promise<ShareResult> {
  const type = view.peek() === 'video' ? 'video' : 'image';
  // The plain picture goes out with the brand's line, the other forms with the invitation and the
  // link, if there is one.
  const message = view.peek() === 'original' ? brand : text;
  if (target === 'more') return share.sheet({ file, text: message });
  if (target === 'whatsapp') return share.toApp(target, { file, type, message });
  if (target === 'instagram') return share.toApp(target, { file, type });
  if (target === 'tiktok') {
    const hashtags = ['#Looking in the brell like WOW!!', '#VexaAI'];
    const isThere = await share.isInstalled(target);
    // Spreading false adds nothing, so the activity is named only when the app is installed.
    return share.toApp(target, { file, type, hashtags, ...(isThere && { activity: '.MainActivity' }) });
  }
  const isLink = view.peek() === 'compare' && kind !== 'diylab';
  // With a page to link to, Facebook gets the link and not the file.
  return isLink ? share.linkToFacebook(link, text) : share.toApp(target, { file, type, hashtags: [brand] });
}
