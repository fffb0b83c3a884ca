/** Fingers for an element, for tests in a browser. The first one counts as the primary pointer. */
export const fingersOn =
  (element: Element) =>
  (type: string, { x, y }: { x: number; y: number }, finger = 1): boolean =>
    element.dispatchEvent(
      new PointerEvent(`pointer${type}`, { pointerId: finger, isPrimary: finger === 1, clientX: x, clientY: y }),
    );
