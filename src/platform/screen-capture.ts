import { record } from './journal';

/** Notices when the user takes a picture of the screen. No browser tells, so the calls are only noted. */
export const screenCapture = {
  watch: (): void => record('screenCapture', 'watch'),
  dispose: (): void => record('screenCapture', 'dispose'),
};
