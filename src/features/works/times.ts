/** 75 seconds are "1m 15s". */
export function minutesAndSeconds(seconds: number): string {
  // Rounds before splitting: 59.6 seconds become "1m 0s", not "0m 60s".
  const whole = Math.round(seconds);
  return `${Math.floor(whole / 60)}m ${whole % 60}s`;
}

/** What a player's clock shows: "00:07", "1:05:09". */
export function clockTime(milliseconds: number): string {
  const seconds = Math.round(milliseconds / 1000);
  // Minutes start again at each hour: 3909 seconds are 65 minutes, shown as 05.
  const parts = [Math.floor(seconds / 60) % 60, seconds % 60].map((part) => String(part).padStart(2, '0'));
  const hours = Math.floor(seconds / 3600);
  // Zero hours are left out.
  return [...(hours ? [hours] : []), ...parts].join(':');
}
