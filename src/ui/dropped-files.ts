import type { DragEvent } from 'react';

/** For an element on which the user can drop files. */
export const takesFiles = (take: (files: File[]) => void) => ({
  'data-takes-files': true,
  onDrop: ({ dataTransfer }: DragEvent) => take([...dataTransfer.files]),
});
