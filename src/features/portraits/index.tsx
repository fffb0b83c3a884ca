import type { HomeTabModel } from '../../data/home-config';
import { lazyView } from '../../navigation/page-table';
import { showBottomSheet } from '../../ui/dialogs';
import { removeLostFaces } from './faces';
import { portraitBatches } from './portrait-batches';

export { BatchStatus } from './batch';
export type { PortraitWork } from './batches';
export { PortraitsFinishedEvent, PortraitsStartedEvent } from './events';
export { portraitBatches };

const SetPage = lazyView(async () => (await import('./SetPage')).SetPage);

/** Shows the portraits of a set and offers to draw them of the user. */
export async function openSet(set: HomeTabModel): Promise<void> {
  await SetPage.preload();
  await showBottomSheet((close) => <SetPage set={set} close={close} />);
}

/** Goes on with the sets that were being drawn when the app was closed. */
export async function startPortraits(): Promise<void> {
  await portraitBatches.restore();
  await removeLostFaces(portraitBatches.list.peek().map(({ batch }) => batch.peek().profileCoverUrl));
}
