import { appLogError } from '../../common/logger';
import { until } from '../../common/signals';
import { appRouter, splashRoute } from '../../navigation/routes';

let last = Promise.resolve();

/** What speaks up by itself waits here, so that nobody meets two dialogs at once. */
export function takeTurn(tell: () => Promise<unknown>): void {
  last = last
    // The splash page takes everything along that lies on it.
    .then(() => until(appRouter.layers, ([page]) => page !== undefined && page.name !== splashRoute.path))
    .then(tell)
    .then(
      () => undefined,
      (error) => appLogError('Something was not told', error),
    );
}
