import { activities } from './api/activity.ts';
import { configuration } from './api/configuration.ts';
import { draws } from './api/draws.ts';
import { media } from './api/media.ts';
import { portraits } from './api/portraits.ts';
import { renders } from './api/renders.ts';
import { sharedPages } from './api/shared-pages.ts';
import { stream } from './api/stream.ts';
import { uploads } from './api/uploads.ts';
import { users } from './api/users.ts';
import type { Endpoint } from './call.ts';

/**
 * Every address of the backend, family by family; the first that fits answers. A "*" stands for a part of the path between
 * two slashes or within it, "**" for everything from there on.
 */
export const endpoints: Record<string, Endpoint> = {
  ...configuration,
  ...activities,
  ...uploads,
  ...renders,
  ...draws,
  ...portraits,
  ...sharedPages,
  ...users,
  ...stream,
  ...media,
};
