import { signal } from '../../../common/signals';

/** The work, by its id, whose tile offers to delete it. */
export const workToDelete = signal<string | undefined>(undefined);

/** Gives false when no tile did. */
export function endDeleteMode(): boolean {
  const wasOn = workToDelete.peek() !== undefined;
  workToDelete.value = undefined;
  return wasOn;
}
