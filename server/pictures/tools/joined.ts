import type { Mask } from '../base/photo.ts';

/** What hangs together with the seeds: 1 or 0. */
export function joined(mask: Mask, isSeed: (at: number) => boolean, width: number): Uint8Array {
  const found = new Uint8Array(mask.length);
  const open: number[] = [];
  for (let at = 0; at < mask.length; at++) if (isSeed(at)) open.push(at);
  for (const at of open) found[at] = 1;
  for (let at = open.pop(); at !== undefined; at = open.pop())
    for (const to of [at - 1, at + 1, at - width, at + width])
      if ((mask[to] ?? 0) > 0.5 && !found[to] && Math.abs((to % width) - (at % width)) < 2) {
        found[to] = 1;
        open.push(to);
      }
  return found;
}
