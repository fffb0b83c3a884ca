import type { DrawModel } from '../../../data/draw-model';
import type { PickedPhoto } from '../../../media/picker/picked-photo';
import type { PageArgs } from '../../../navigation/page-args';
import type { ResultToolType } from '../../../navigation/routes';
import type { DrawProcessResponse } from '../../../net/api/answers';
import type { Path } from '../../../platform/files';
import type { Rect, Size } from '../../../platform/window';
import type { AdScene } from '../../../tracking/ad-events';
import type { BareEvent } from '../../../tracking/catalog';
import type { pollRules } from '../../jobs';

/** What the user has chosen for one run of a tool. Two runs on one photo are the same when all values in it are. */
export interface ToolChoice {
  /** What events and the list of saved photos name it by; its id is 0 where the backend has no template for it. */
  template: DrawModel;
}

/** Makes a photo what a tool can work on. */
export interface PhotoNeed {
  /** Gives nothing when the photo won't do. New files go into the folder. */
  prepare(photo: PickedPhoto, folder: Path, signal: AbortSignal): Promise<PickedPhoto | undefined>;
  /** Tells the user why it won't. */
  explain(): void;
}

/** A tool that sends a part of the photo and puts what comes back in its place. */
export interface PartRule {
  /** In the photo's pixels; nothing where there is no such part. The face is the one that the user has chosen. */
  of(photo: PickedPhoto, face: Rect | undefined): Rect | undefined;
  /** The longer side of what is sent, at most. */
  longest?: number;
  quality: 85 | 90;
  /** How wide its edges melt into the photo, at most; with 0 they stay sharp. */
  edge: 0 | 24 | 32;
}

/** A tool whose runs are steps: each goes on from the one before, and the user goes back and forth between them. */
export interface ChainRule {
  /** What each step works on: always the photo, or the picture that the user looks at. */
  source: 'photo' | 'shown';
  /** What a step's picture is compared with: the photo, or what the step began with. */
  comparedWith: 'photo' | 'source';
  /** What the first step asks for, if that isn't the photo's size. */
  firstSize?(photo: Size): Size;
}

/** Whence the user came, for events. */
export interface ToolContext {
  args: PageArgs;
  /** Nothing was chosen yet since the tool was opened. */
  isFirst: boolean;
}

/** Everything in which one tool differs from the others. */
export interface Tool<Choice extends ToolChoice = ToolChoice> {
  name: ResultToolType;
  photo: PhotoNeed;
  /** Without it the whole photo is sent, and what comes back is the new photo. */
  part?: PartRule;
  chain?: ChainRule;
  /** Files beside the photo, such as a mask; what isn't there isn't sent. One that takes long is made when it is needed. */
  files?(choice: Choice): Readonly<Record<string, Path | (() => Promise<Path>) | undefined>>;
  /** Asks for the pictures; `keys.photo` stands for the photo or its part, the others for `files`. */
  request(
    choice: Choice,
    keys: Readonly<Record<string, string | undefined>>,
    signal: AbortSignal,
    photo: Size,
  ): Promise<DrawProcessResponse>;
  /** How its jobs are asked about, if that isn't the usual way. */
  rules?: keyof typeof pollRules;
  /** A run that has failed leads back to what the user had prepared for it, unless there is another one. */
  isPrepared?: boolean;
  /** What the ads that come with its runs are told of it, where they know it. */
  adScene?: AdScene;
  /** How many of the pictures that one run brings are shown. */
  pictures: 1 | 4;

  /** The user may bring back parts of what was there before. */
  hasTouchUp?: boolean;

  /** Events. Those that begin with "NU_" are told only where the user came for this very tool. */
  uploaded?: readonly BareEvent[];
  applied?: readonly BareEvent[];
  /** The user has chosen something, which may have been made before. */
  trackChoice?(choice: Choice, context: ToolContext): void;
  /** It has to be made. */
  trackStart?(choice: Choice, context: ToolContext): void;
}
