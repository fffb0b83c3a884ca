import { appPrefs } from '../../../data/settings';

/** Help that is shown once. Each has a bit that is set as long as it is still to be shown. */
const bits = { hugCreateGuide: 2048n, createTipsForV2V: 4096n } as const;
type UserHelpType = keyof typeof bits;

export const isUserHelpPending = (type: UserHelpType): boolean => (appPrefs.userHelp.get() & bits[type]) !== 0n;

export function markUserHelpShown(type: UserHelpType): void {
  if (isUserHelpPending(type)) void appPrefs.userHelp.set(appPrefs.userHelp.get() & ~bits[type]);
}
