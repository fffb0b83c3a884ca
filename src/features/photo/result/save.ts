import { systemClock } from '../../../common/clock';
import { appPrefs } from '../../../data/settings';
import { texts } from '../../../l10n/texts';
import { reportSaved, saveDrawnPicture } from '../../../media/saving';
import { appRouter, resultRoute } from '../../../navigation/routes';
import { offerNotifications } from '../../../services/notifications';
import { askForReviewAfterSave } from '../../../services/review';
import { trackCount } from '../../../tracking/milestones';
import { showCenterToast, showToast } from '../../../ui/toasts';
import { takeTurn } from '../../notices';
import { showHighResolutionGuide } from '../panels';
import type { ResultEntry } from './entry';
import type { ResultPageState } from './page-state';
import { trackSave } from './track-save';

/** How long the tick is seen, and how long nothing is, before anything else may be said. */
const [tick, pause] = [1500, 500];

/** Puts a picture into the gallery, without the app's mark. Who leaves the page meanwhile has it all the same. */
export async function saveResult(page: ResultPageState, entry: ResultEntry): Promise<boolean> {
  const { results, streak, extra } = page;
  const file = entry.open.peek();
  const draw = entry.draw.peek();
  const { template } = draw.values;
  if (!file || !(await saveDrawnPicture(file.path, template))) return false;
  page.savedDraws.add(entry.ownDraw);
  if (streak.templateId === template.id) streak.draws = 0;
  if (!entry.isSaved.peek()) trackSave(draw, extra);
  entry.isSaved.value = true;
  const saved = results.entries.peek().filter((other) => other.draw.peek() === draw && other.isSaved.peek());
  const places = saved.map(({ place }) => place.peek());
  if (draw.id) reportSaved(draw.id, places);
  trackCount('savedPhotosOfDay', appPrefs.savedImagesOfDay.increase());
  return true;
}

/** Says how the save has ended, to whoever is still there. After the first ones there is something to learn or to answer. */
export async function tellOfSave({ results, covered }: ResultPageState, isDone: boolean): Promise<void> {
  if (results.signal.aborted) return;
  if (!isDone) return showToast(texts.value.saveFailed);
  showCenterToast(tick);
  await systemClock.sleep(tick + pause);
  const isHere = () => appRouter.currentRouteName === resultRoute.path && covered.peek() === 0;
  if (!isHere()) return;
  takeTurn(async () => {
    if (isHere()) await offerNotifications('afterSave');
    if (isHere() && !(await showHighResolutionGuide())) await askForReviewAfterSave();
  });
}
