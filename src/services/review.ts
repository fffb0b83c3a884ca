import { merged } from '../common/once';
import { appPrefs } from '../data/settings';
import { review } from '../platform/review';
import { track } from '../tracking/events';
import { trackStoreMarkAttributionOnce } from '../tracking/milestones';

/** Asks how users like the app, on the page that is there for it. */
export const askForReview = merged(async () => {
  void appPrefs.rateGuideShown.set(true);
  if (await review.isAvailable()) await review.requestReview();
});

/** Asks once, when the user has saved something. */
export async function askForReviewAfterSave(): Promise<void> {
  if (appPrefs.reviewed.get()) return;
  track('AInewuser_rateapp');
  if (await review.isAvailable()) await review.requestReview();
  else await review.openStoreListing();
  void appPrefs.reviewed.set(true);
  trackStoreMarkAttributionOnce();
}
