/** Deals cards of different heights out to two columns, each to the one that is shorter by then. */
export function inTwoColumns<T>(cards: readonly T[], ratioOf: (card: T) => number): [T[], T[]] {
  const columns: [T[], T[]] = [[], []];
  const heights: [number, number] = [0, 0];
  for (const card of cards) {
    const shorter = heights[1] < heights[0] ? 1 : 0;
    columns[shorter].push(card);
    heights[shorter] += 1 / ratioOf(card);
  }
  return columns;
}
