import type { Disposable } from '../../../common/scope';
import { type Signal, signal } from '../../../common/signals';
import type { ResultExtra } from '../../../navigation/routes';
import type { ResultDraw } from './draw';
import type { PhotoResults } from './results';

/** What can lie open over the page; one at a time. */
export type ResultSheet = 'styles' | 'settings' | 'edit' | 'hd' | 'live';

/** What all parts of the result page share; each gets it as its prop `page`. */
export class ResultPageState implements Disposable {
  /** The user holds the picture or the compare button, and sees what it was made from. */
  readonly showsBefore: Signal<boolean> = signal(false);
  /** Opens a sheet or the style panel. A tap on the picture sets it to nothing, which closes what is open. */
  readonly sheet: Signal<ResultSheet | undefined> = signal<ResultSheet | undefined>(undefined);
  /** How far the tallest open sheet covers the page, from 0 to 1; the chrome fades with it. */
  readonly covered: Signal<number> = signal(0);
  /** How far an open sheet pushes up the picture and the row below it, in pixels. */
  readonly lift: Signal<number> = signal(0);
  /** The user has tapped the chrome away. */
  readonly isBare: Signal<boolean> = signal(false);
  /** Does what the page's back button does. */
  goBack: () => void = () => undefined;
  /** Those of which a picture lies in the gallery. */
  readonly savedDraws = new Set<ResultDraw>();
  /** The template that was drawn last, and how many times in a row without anything of it being saved. */
  streak = { templateId: 0, draws: 0 };

  constructor(
    readonly extra: ResultExtra,
    readonly results: PhotoResults,
  ) {}

  dispose(): void {
    this.results.dispose();
  }
}
