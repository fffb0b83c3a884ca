/** Hands cards out to columns of one width: each goes on below the shortest. A ratio is that of width to height. */
export function intoColumns<Card>(cards: readonly Card[], count: number, ratioOf: (card: Card) => number): Card[][] {
  const columns = Array.from({ length: count }, () => ({ height: 0, cards: [] as Card[] }));
  for (const card of cards) {
    const shortest = columns.reduce((best, next) => (next.height < best.height ? next : best));
    shortest.cards.push(card);
    shortest.height += 1 / ratioOf(card);
  }
  return columns.map((column) => column.cards);
}
