import type { Off } from '../common/scope';

type Take = (files: File[]) => void;
const takers = new Set<Take>();

/** Files that the user drags onto the window. */
export const droppedFiles = {
  /** Keeps the browser from leaving the app to show them. */
  keepFromBrowser(): void {
    addEventListener('dragover', (event) => {
      if (!event.dataTransfer?.types.includes('Files')) return;
      event.preventDefault();
      event.dataTransfer.dropEffect = takers.size ? 'copy' : 'none';
    });
    addEventListener('drop', (event) => {
      const files = [...(event.dataTransfer?.files ?? [])];
      if (!files.length) return;
      event.preventDefault();
      for (const take of takers) take(files);
    });
  },

  onDrop(take: Take): Off {
    takers.add(take);
    return () => takers.delete(take);
  },
};
