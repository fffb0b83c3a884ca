import { type Signal, signal } from '../../../common/signals';
import type { ResultExtra } from '../../../navigation/routes';
import type { PhotoResults } from './results';

/** What all parts of the result page share; each gets it as its prop `page`. */
export class ResultPageState {
  /** The user holds the picture or the compare button, and sees what it was made from. */
  readonly showsBefore: Signal<boolean> = signal(false);
  /** How far the tallest open sheet covers the page, from 0 to 1; the chrome fades with it. */
  readonly covered: Signal<number> = signal(0);
  /** A result of this page lies in the gallery. */
  hasSaved = false;

  constructor(
    readonly extra: ResultExtra,
    readonly results: PhotoResults,
  ) {}
}
