import { appLogWarning } from '../common/logger';

/** Short texts that outlive a reload, also the one after the phone has taken back the page's memory. */
export const tabMemory = {
  get: (key: string): string | undefined => sessionStorage.getItem(key) ?? undefined,

  set(key: string, text: string): void {
    try {
      sessionStorage.setItem(key, text);
    } catch (error) {
      appLogWarning(`"${key}" would not outlive a reload`, error);
    }
  },
};
