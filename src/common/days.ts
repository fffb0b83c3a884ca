/** How often midnight has passed between two times, in the user's own calendar. */
export function daysBetween(from: Date, to: Date): number {
  // Days of the calendar, not of 24 hours: they can have 23 or 25.
  const day = (time: Date) => Date.UTC(time.getFullYear(), time.getMonth(), time.getDate()) / 86_400_000;
  return day(to) - day(from);
}

/** The day as the device's language writes it. */
export const dayText = (now: Date): string => now.toLocaleDateString(undefined, { dateStyle: 'long' });
