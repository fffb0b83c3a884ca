interface Part {
  /** Its middle; the tip of the stretched index finger is the origin. */
  at: [x: number, y: number];
  size: [width: number, height: number];
  radius: number;
  turn?: number;
}

const finger = (x: number, top: number, width: number): Part => ({
  at: [x, (top + 150) / 2],
  size: [width, 150 - top],
  radius: width / 2,
});

/** A pointing hand, put together from rounded boxes. */
export const hand: Part[] = [
  finger(5, -6, 29),
  finger(33, 58, 27),
  finger(58, 62, 26),
  finger(81, 71, 24),
  { at: [42, 138], size: [103, 90], radius: 38 },
  { at: [-18, 116], size: [28, 88], radius: 14, turn: -36 },
];

export const handFolds = 'M20 78L20 106M46 82L46 108M70 90L70 110';
export const handColours = { light: '#FFFFFF', dark: '#C9C0E8', folds: '#A79FC9' };
