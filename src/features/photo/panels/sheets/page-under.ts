interface SheetPlace {
  /** How much of the sheet is in sight, from 0 to 1. */
  place: number;
  /** Its height, in pixels. */
  height: number;
  page: { width: number; height: number };
}

/** How much of a panel stays in sight that rests at the lower edge. */
export const panelRest = 0.14;
/** A panel's height as a share of the page's. */
const panelHeight = 0.6;
/** How high the page's row of buttons is and how much stays free above a sheet, in parts of the page's width. */
const [row, gap] = [256 / 1179, 20 / 1179];

/**
 * What a sheet does to the page: how much the controls have faded, and by how many pixels the picture gets smaller. One
 * that hardly shows leaves the page alone, one that is nearly open has it to itself.
 */
export function pageUnder({ place, height, page }: SheetPlace): { covered: number; lift: number } {
  const below = panelRest * panelHeight * page.height + (row - gap) * page.width;
  return {
    // In steps that nobody sees: each one costs the page a look at all its controls.
    covered: place < 0.2 ? 0 : place > 0.8 ? 1 : Math.round(place * 20) / 20,
    lift: Math.max(0, Math.round(place * height - below)),
  };
}
