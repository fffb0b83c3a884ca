import type { Endpoint } from './handler.ts';

/** Every address of the backend, family by family. A "*" stands for one part of the path. */
export const endpoints: Record<string, Endpoint> = {};
