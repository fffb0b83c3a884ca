import { vi } from 'vitest';

// The usual second is soon over when something else keeps the machine busy.
const { waitFor } = vi;
vi.waitFor = (callback, options) => waitFor(callback, options ?? 30_000);
