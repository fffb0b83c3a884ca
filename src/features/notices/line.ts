import { appLogError } from '../../common/logger';
import { until } from '../../common/signals';
import { appRouter, splashRoute } from '../../navigation/routes';

let last = Promise.resolve();

/** The splash page takes everything along that lies on it. Dialogs and overlays have no name: they belong to what the user does. */
const untilNothingCovers = () =>
  until(appRouter.layers, (layers) => !['', splashRoute.path].includes(layers.at(-1)?.name ?? ''));

/** What speaks up by itself waits here, so that nobody meets two dialogs at once. */
export function takeTurn(tell: () => Promise<unknown>): void {
  last = last
    .then(untilNothingCovers)
    .then(tell)
    .then(
      () => undefined,
      (error) => appLogError('Something was not told', error),
    );
}
