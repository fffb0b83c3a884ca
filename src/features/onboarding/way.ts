import {
  appRouter,
  frontPrivacyRoute,
  guideReviewRoute,
  homeRoute,
  interestModelRoute,
  welcomeRoute,
} from '../../navigation/routes';
import { appState } from '../../net/app-state';
import { track } from '../../tracking/events';

/** What the backend has decided for this user. */
interface Decided {
  showsRatePage?: boolean | undefined;
  /** The template to begin with; who has one isn't asked for interests. */
  initialModelId?: number | undefined;
}

/** Which page follows a page of the introduction. */
export function pageAfter(page: typeof homeRoute, { showsRatePage, initialModelId = 0 }: Decided): typeof homeRoute {
  if (page === welcomeRoute && showsRatePage) return guideReviewRoute;
  if (page === frontPrivacyRoute) return interestModelRoute;
  return page === interestModelRoute || initialModelId > 0 ? homeRoute : frontPrivacyRoute;
}

/** Leads on, and never back: the page that is left has gone. */
export function leave(page: typeof homeRoute): void {
  const { remoteConfig, initialModelId, configUpdatedFromServer, configCode } = appState;
  const next = pageAfter(page, {
    showsRatePage: remoteConfig.peek()?.config.showRatePage,
    initialModelId: initialModelId.peek(),
  });
  if (next === homeRoute) {
    track('config_from_server', { is_from: configUpdatedFromServer.peek(), config_code: configCode.peek() });
  }
  appRouter.go(next);
}
