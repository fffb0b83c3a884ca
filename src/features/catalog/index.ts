import { fetchFilterCount, fetchFilterCounts } from '../../net/api/lists';
import { HomeCatalog } from './home-catalog';
import { catalogSources } from './sources';
import { UseCounts } from './use-counts';

export type { HomeContent } from './home-catalog';
export { type HomeEntry, homeEntries } from './home-entries';

export const homeCatalog = new HomeCatalog(catalogSources);
export const templateUses = new UseCounts({ one: fetchFilterCount, many: fetchFilterCounts });
