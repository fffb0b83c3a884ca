/** In milliseconds, as the clock counts it. */
export const day = 86_400_000;

/** How often midnight has passed between two times, in the user's own calendar. */
export function daysBetween(from: Date, to: Date): number {
  // Days of the calendar, not of 24 hours: they can have 23 or 25.
  const dayOf = (time: Date) => Date.UTC(time.getFullYear(), time.getMonth(), time.getDate()) / day;
  return dayOf(to) - dayOf(from);
}

/** The day as the device's language writes it. */
export const dayText = (now: Date): string => now.toLocaleDateString(undefined, { dateStyle: 'long' });
