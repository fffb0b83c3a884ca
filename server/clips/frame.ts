export interface Size {
  width: number;
  height: number;
}

/** The size of every clip. */
export const frame: Size = { width: 720, height: 1280 };
export const frameRate = 30;
