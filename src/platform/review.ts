import { record } from './journal';
import { phoneWindows } from './phone-windows';

/** The shop that the app comes from asks how users like it. */
interface Review {
  isAvailable(): Promise<boolean>;
  /** The shop itself decides whether it asks. */
  requestReview(): Promise<void>;
  openStoreListing(): Promise<void>;
}

export const review: Review = {
  async isAvailable() {
    record('review', 'isAvailable');
    return true;
  },
  async requestReview() {
    record('review', 'requestReview');
    const stars = await phoneWindows.review?.();
    if (stars) record('review', 'rated', stars);
  },
  openStoreListing: async () => record('review', 'openStoreListing'),
};
