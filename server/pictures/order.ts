import type { Size } from '../art/kit/picture.ts';

/** What a request says about the picture that it wants. Numbers and names are those of the app. */
export interface Wishes {
  /** Id of the template, 0 for tools that have none. */
  template: number;
  /** Words without those that are meant for the backend. */
  prompt: string;
  /** In which the user is told what couldn't be done. */
  language?: string | undefined;
  /** From 0 to 1: how far a look may go. */
  strength: number;
  /** The size that was asked for; without one, the photo's own is right. */
  size?: Size | undefined;
  /** How many times as large it becomes: the same picture, drawn finer. */
  larger?: number | undefined;
  /** Place in the app's row of skin tones, of genders. */
  skin?: number | undefined;
  gender?: number | undefined;
  age?: number | undefined;
  style?: string | undefined;
  theme?: string | undefined;
  paintMode?: string | undefined;
  makeupStrength?: string | undefined;
  /** What the body contour changes, and how much. */
  mode?: string | undefined;
  modeStrength?: string | undefined;
  expression?: string | undefined;
  /** 1 draws anime, 2 keeps a photo real. */
  highResType?: number | undefined;
}

/** One picture to be made. It travels to another process, so it is plain data. */
export interface PictureOrder {
  /** The row in `recipes.ts`. */
  recipe: string;
  /** Where the picture goes, as JPEG. */
  target: string;
  /** Files. A mask is white where something was painted. */
  photos: string[];
  mask?: string | undefined;
  garment?: string | undefined;
  wishes: Wishes;
  /** Its place within its draw. */
  place: number;
  /** Counts on from draw to draw of the same photo, so that none repeats the one before. */
  variant: number;
  /** The same number gives the same picture. */
  seed: number;
}

/** What a process of the studio is told, and what it says. */
export type ToMaker =
  | { order: PictureOrder }
  /** Somebody will soon want a picture; this one will most often make those at this place of a draw. */
  | { getReady: number }
  /** Another process makes this picture: it finds out some of what that needs to know of the photo. */
  | { help: PictureOrder; place: number }
  /** It may begin what it has asked for. */
  | { turn: string };
export type FromMaker =
  /** The picture is made, unless one of these says why not. */
  | { refusal?: string; fault?: string }
  /** It is about to work out something that others may need as well, or has done so. */
  | { wants: string }
  | { has: string };
