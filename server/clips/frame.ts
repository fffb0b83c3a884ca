export interface Size {
  width: number;
  height: number;
}

/** The size of every clip. */
export const frame: Size = { width: 720, height: 1280 };
export const frameRate = 24;

/** Fills the pixels of a frame with what is seen at a second. */
export type Draw = (second: number, into: Int32Array) => void;
