import { useEffect, useRef } from 'react';
import { fireAppEvent } from '../../../common/event-bus';
import { texts } from '../../../l10n/texts';
import { useEscape, useMayLeave, usePageState } from '../../../navigation/NavigatorView';
import {
  aiFiltersRoute,
  appRouter,
  diyLabRoute,
  groupRoute,
  homeRoute,
  type ResultSource,
  searchRoute,
} from '../../../navigation/routes';
import { appTab } from '../../../platform/app-tab';
import { showUnsavedChangesSheet } from '../../../ui/tips';
import { showIconToast } from '../../../ui/toasts';
import { ReturnedHomeEvent } from '../../home-tabs';
import { showRedrawGuide } from '../panels';
import type { ResultEntry } from './entry';
import type { ResultPageState } from './page-state';
import { trackLeaving } from './track-draw';

const origins: Record<ResultSource, { path: string }> = {
  home: homeRoute,
  search: searchRoute,
  group: groupRoute,
  diylab: diyLabRoute,
  list: aiFiltersRoute,
};

/** Pictures that would be lost: they are on their way, or there, and of their draw none is saved. */
function hasUnsaved({ results, savedDraws }: ResultPageState): boolean {
  const isLost = ({ open, ownDraw }: ResultEntry) => open.peek() !== undefined && !savedDraws.has(ownDraw);
  return !results.isFinished.peek() || results.entries.peek().some(isLost);
}

/** Goes back to where the user has chosen the template, past everything between. */
function leave({ extra, results, streak }: ResultPageState): void {
  const { source } = extra.origin;
  const { values } = results.selected.peek()?.draw.peek() ?? extra;
  trackLeaving(values.template.id);
  if (source === 'home') fireAppEvent(new ReturnedHomeEvent(streak.draws >= 3));
  appRouter.popUntil(origins[source].path);
}

/** Gives what the page's back button does. The system's back goes the same way, but leaves only on a second press. */
export function useLeaving(page: ResultPageState): () => Promise<void> {
  const lastBack = useRef(-Infinity);

  async function back(isSystemBack: boolean): Promise<void> {
    if (page.sheet.peek()) {
      page.sheet.value = undefined;
      return;
    }
    if (await showRedrawGuide(page)) return;
    if (hasUnsaved(page)) {
      if ((await showUnsavedChangesSheet()) === true && !page.results.signal.aborted) leave(page);
      return;
    }
    const now = performance.now();
    if (isSystemBack && now - lastBack.current > 3000) {
      lastBack.current = now;
      showIconToast(texts.value.pressAgainToExit);
    } else leave(page);
  }

  usePageState(() => appTab.askBeforeLeaving(() => hasUnsaved(page)));
  useEscape(() => {
    page.sheet.value = undefined;
  });
  useMayLeave(async () => {
    await back(true);
    return false;
  });
  const goBack = () => back(false);
  useEffect(() => {
    page.goBack = () => void goBack();
  });
  return goBack;
}
