import { loadedValue } from '../../common/load-state';
import { appLogWarning } from '../../common/logger';
import { effect } from '../../common/signals';
import type { DrawModel } from '../../data/draw-model';
import { cachedVideoPath } from '../../media/downloads/file-cache';
import { appRouter, homeRoute } from '../../navigation/routes';
import { appState } from '../../net/app-state';
import { addressOf } from '../../platform/sources';
import { type HomeContent, homeCatalog, homeEntries } from '../catalog';
import { type Cover, coverOf } from '../templates';
import { coverOfInterest } from './interests';

/** Brings pictures while there is time. What doesn't come is asked for again by the page that shows it. */
export function fetchPictures(...sources: readonly (string | undefined)[]): void {
  for (const source of sources) {
    const address = source && addressOf(source);
    if (address) Object.assign(new Image(), { fetchPriority: 'low', src: address });
  }
}

function fetchCover({ picture, clip }: Cover): void {
  fetchPictures(picture);
  if (clip) cachedVideoPath(clip).catch((error) => appLogWarning('A cover did not come ahead', error));
}

/** The pictures and clips of the next page, as far as they are known yet. */
export function fetchInterestCovers(): void {
  fetchPictures('assets/images/img_interest_last.webp');
  loadedValue(homeCatalog.content.peek())?.introList?.map(coverOfInterest).forEach(fetchCover);
}

/** What home will offer a new user first. */
export const fetchOfferedCover = (template: DrawModel | undefined): void => {
  if (template) fetchCover(coverOf(template, 'recommendation'));
};

/** What is seen of home before anybody scrolls. */
export function fetchFirstOfHome({ tabs }: HomeContent): void {
  for (const entry of homeEntries(tabs).slice(0, 4)) {
    if (entry.kind === 'banners') fetchPictures(entry.cards[0]?.coverImageUrl);
    if (entry.kind === 'section') fetchPictures(...entry.tab.models.slice(0, 4).map((model) => coverOf(model).picture));
  }
}

/** Uses the time of the splash page. What the backend offers a new user may also come later. */
export function prepareWelcome(): void {
  fetch('/assets/videos/welcome.mp4')
    .then((answer) => answer.blob())
    .catch(() => undefined);
  effect(() => {
    void homeCatalog.content.value;
    const offered = homeCatalog.templateById(appState.initialModelId.value);
    if (appRouter.currentRouteName !== homeRoute.path) fetchOfferedCover(offered);
  });
}
