/** How long a script's own animation takes: hardly any time for people who asked their device for less motion. */
export function motionTime(element: Element, ms: number): number {
  return ms * Number(getComputedStyle(element).getPropertyValue('--motion-scale') || 1);
}

/** Shakes a view as one shakes one's head; ends when it stands still. */
export async function shake(view: Element): Promise<void> {
  const places = [0, 4, -4, 4, -4, 4, -4, 0];
  const frames = places.map((x, index) => ({
    translate: `${x}px`,
    // The first and the last way are half as long as the others.
    offset: index === 0 ? 0 : Math.min(1, (2 * index - 1) / 12),
    easing: 'ease-in-out',
  }));
  await view.animate(frames, motionTime(view, 400)).finished;
}
