import { uniqueTime } from '../common/unique-time';
import { endingOf, type Path } from './files';

/** What a result of the app is called outside of it. */
export const resultName = (path: Path): string => `VexaAI_${uniqueTime()}${endingOf(path)}`;

/** Gives the user a file of the app: the browser puts it where it keeps downloads. */
export function handOut(file: Blob, name: string): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = name;
  link.click();
  // The browser reads the file after this call.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}
