import type { Stroke } from '../editor/strokes/stroke';
import type { ResultSource } from '../navigation/routes';
import type { Path } from '../platform/files';
import type { Rect, Size } from '../platform/window';
import type { DrawModel } from './draw-model';

/** How far a painted part goes away from what was there. */
export type PaintMode = 'Control' | 'Balanced' | 'Free';

/** A photo that was painted on, so that the user can go on with it. Strokes and cut count in its own pixels. */
export interface Painting {
  /** As it was picked. */
  photo: Path;
  strokes: readonly Stroke[];
  cut: Rect;
  /** What was painted, in white on black, as large as the cut photo that is sent. */
  mask: Path;
  /** The cut photo with the strokes on it. */
  preview: Path;
}

/** What the magic brush makes of a painted part. */
export interface PaintOrder extends Painting {
  mode: PaintMode;
  /** In place of the template's: 402 draws realistically, 401 as anime, 403 takes all from the words. */
  modelId: 401 | 402 | 403;
}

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
  paint?: PaintOrder | undefined;
}

/** The number that the backend and analytics know a draw by. */
export const drawnModelId = ({ template, paint }: PhotoDrawValues): number => paint?.modelId ?? template.id;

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
