import type { ResultSource } from '../navigation/routes';
import type { Path } from '../platform/files';
import type { Size } from '../platform/window';
import type { DrawModel } from './draw-model';

/** What the user has given and chosen for pictures of one template. */
export interface PhotoDrawValues {
  template: DrawModel;
  /** The photo as it was cut, or both photos as one. */
  photo: Path;
  size: Size;
  /** The cut had no fixed shape. */
  isFreeSize: boolean;
  prompt: string;
  /** From 0 to 100. */
  strength: number;
  forceDefaultPose: boolean;
  age?: number | undefined;
  /** The first choice is 1. */
  skin?: number | undefined;
  gender?: number | undefined;
  styleId?: string | undefined;
  themeId?: string | undefined;
}

/** What hasn't been asked for, as it is sent. */
export const usualDrawValues = { isFreeSize: false, prompt: '', strength: 50, forceDefaultPose: true };

/** From where a flow was opened that leads to pictures. */
export interface PhotoOrigin {
  /** Where the user is led back to. */
  source: ResultSource;
  /** One of `EntrySource`. */
  entry?: number | undefined;
  /** The place of the card among those that open by themselves. */
  listIndex?: number | undefined;
  /** Of the group in which the template was tapped. */
  groupId?: string | undefined;
}

/** Where the pictures are drawn from, for events; an ordinary template has none. */
export type DrawSource = 'ai_photo' | 'diylab_tab';

/** Why a picture was asked for. */
export type ResultTaskType = 'main' | 'redraw' | 'changePhoto' | 'moreStyle' | 'variation' | 'hd';
