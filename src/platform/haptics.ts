/** Short answers that the hand feels. Browsers allow them after the first touch only. */
function vibrate(ms: number): void {
  if (navigator.userActivation?.hasBeenActive) navigator.vibrate?.(ms);
}

export const haptics = {
  /** For nearly every tap. */
  light: () => vibrate(10),
  /** For wheels and strips that snap from value to value. */
  selection: () => vibrate(5),
};
