import { PortraitBatches } from './batches';
import { batchServices } from './services';

/** The user's portraits, set by set. */
export const portraitBatches = new PortraitBatches(batchServices);
