import type { DrawModel } from '../data/draw-model';
import type { HomeTabModel } from '../data/home-config';
import type { DrawSource, Painting, PhotoDrawValues, PhotoOrigin } from '../data/photo-draw';
import type { EditorSnapshot } from '../editor/crop/artwork';
import type { PortraitWork } from '../features/portraits';
import type { VideoTaskState } from '../features/works';
import type { ListedPhoto, SavedPhotos } from '../features/works/page/saved-photos';
import type { PickedPhoto } from '../media/picker/picked-photo';
import type { VideoMeta } from '../media/videos/probe';
import type { Path } from '../platform/files';
import type { VideoPlayer } from '../platform/video-player';
import type { Size } from '../platform/window';
import { Navigator } from './navigator';
import type { PageArgs } from './page-args';
import { bool, int, oneOf, optional, real, text } from './query';
import { route, routeMayHave, routeWith } from './route';

export const resultToolTypes = [
  'workbench',
  'makeup',
  'ai-hair',
  'ai-muscle',
  'expression',
  'body-contour',
  'enhancer',
  'dress-up',
  'removal',
  'inpaint',
  'background',
  'chat-edit',
] as const;
/** An editing tool, by the name that it has in locations and events. */
export type ResultToolType = (typeof resultToolTypes)[number];

/** Where a result was started from. */
export type ResultSource = 'home' | 'list' | 'search' | 'group' | 'diylab';

/** What a page gets that makes a clip. */
export interface CreatePageExtra {
  template: DrawModel;
  /** Where the user is led back to once the clip is being made. */
  source: ResultSource;
  /** What to begin with, when there is something already. */
  prompt?: string | undefined;
  picture?: Path | undefined;
  /** Comes with the template that draws it anew. */
  video?: VideoMeta | undefined;
  /** The page closes with true once the clip is being made, and the user goes on where it was opened. */
  isForCaller?: boolean | undefined;
}

/** What the page gets on which photos are made ready for a template. */
export interface PrepareExtra {
  template: DrawModel;
  /** None yet for a couple. */
  photos: readonly Path[];
  origin: PhotoOrigin;
  /** Gives the values to the page that opened it, in place of showing results. */
  isForCaller?: boolean;
}

/** What the page gets on which a photo is painted for the magic brush. */
export interface MagicExtra {
  template: DrawModel;
  photo: Path;
  origin: PhotoOrigin;
  /** Gives the values to the page that opened it, in place of showing results. */
  isForCaller?: boolean;
  /** Of a picture whose painting is changed. They come back with the new one, and nothing else is asked. */
  before?: PhotoDrawValues;
}

/** What the page gets on which the user says what the painted part becomes. */
export interface MagicConfigExtra extends Omit<MagicExtra, 'before' | 'photo'> {
  painting: Painting;
  /** The cut photo. */
  photo: Path;
  size: Size;
}

/** What the page gets that draws and shows pictures. */
export interface ResultExtra {
  values: PhotoDrawValues;
  origin: PhotoOrigin;
  drawnFrom?: DrawSource | undefined;
}

/** What the page with the editing tools gets beside the photo. */
export interface ToolsExtra {
  template: DrawModel;
  photo: PickedPhoto;
  args: PageArgs;
}

/** A photo with what was put on it. */
export interface Decoration {
  path: Path;
  /** What to go on with when it is decorated anew. */
  artwork: EditorSnapshot | undefined;
}

/** What the page gets on which a photo is decorated. */
export interface DecorateExtra {
  photo: Path;
  /** What was put on it earlier. */
  artwork: EditorSnapshot | undefined;
  /** Of the template that drew it. */
  modelId: number;
}

/** What a page of the web may ask of the app, by the names that it calls. `close` closes it. */
export type WebChannels = Readonly<Record<string, (message: string, close: () => void) => void>>;

export const homeRoute = route('/');
export const splashRoute = route('/splash');
export const welcomeRoute = route('/welcome');
export const frontPrivacyRoute = route('/front-privacy');
export const guideReviewRoute = route('/guide-review');
export const interestModelRoute = route('/interest-model');
export const diyLabRoute = route('/diy-lab');
const imageCropQuery = {
  'image-uri': text,
  source: oneOf(['face', 'model', 't2v']),
  title: optional(text),
  /** Width of the frame divided by its height. */
  ratio: optional(real, 0.75),
};
/** Gives the part of the picture that the user has chosen; who gets it closes it. */
export const imageCropRoute = route<typeof imageCropQuery, ImageBitmap>('/image-crop', imageCropQuery);
export const webActivityRoute = routeMayHave<WebChannels>()('/web/activity', { uri: text, title: optional(text) });
export const searchRoute = route('/search');
export const groupRoute = routeWith<HomeTabModel>()('/group');
export const magicRoute = routeWith<MagicExtra, PhotoDrawValues>()('/magic');
export const magicConfigRoute = routeWith<MagicConfigExtra, PhotoDrawValues>()('/magic-config');
export const prepareRoute = routeWith<PrepareExtra, PhotoDrawValues>()('/prepare');
export const resultRoute = routeWith<ResultExtra>()('/result');
export const imageEditorRoute = routeWith<DecorateExtra, Decoration>()('/image-editor');
export const prepareDiyLabRoute = routeWith<Pick<PrepareExtra, 'template' | 'origin'>>()('/prepare-diylab');
export const toolsRoute = routeWith<ToolsExtra>()('/bestshot', {
  'origin-path': text,
  'tool-type': oneOf(resultToolTypes),
});
/** Gives the new profile's id. */
export const aiProfileCreateRoute = route<Record<never, never>, string>('/ai-profile/create');
export const aiPhotoResultRoute = routeWith<PortraitWork>()('/ai-photo-result');
export const aiFiltersRoute = route('/ai-filters');
export const aiVideosRoute = route('/ai-videos');

/** Shows the photos that the app has saved, beginning with one of them. */
export const savedPhotoRoute = routeWith<{ saved: SavedPhotos; photo: ListedPhoto }>()('/saved-photo');
export const videoResultRoute = routeWith<VideoTaskState>()('/Zarn/result', {
  'only-preview': optional(bool, false),
  index: optional(int, 0),
});
export const textToVideoRoute = routeWith<CreatePageExtra, true>()('/Zarn/text2video');
export const videoCreateRoute = routeWith<CreatePageExtra, true>()('/Zarn/create');
export const hugClipCreateRoute = routeWith<CreatePageExtra, true>()('/Zarn/ai_hug_create');
export const customImageToVideoRoute = routeWith<CreatePageExtra, true>()('/Zarn/custom_i2v_create');
/** Shows the clip at an address, or the one that a player already has. */
export const videoPreviewRoute = routeMayHave<VideoPlayer>()('/Zarn/preview/video', {
  uri: optional(text),
  start: optional(int, -1),
  end: optional(int, -1),
  'auto-play': optional(bool, false),
});
export const imageToVideoDoubleGuideRoute = route('/Zarn/image2video_double_guide');
export const imageToVideoSingleGuideRoute = route('/Zarn/image2video_single_guide');
/** Gives true when the user goes on to choose a picture. */
export const textToVideoGuideRoute = route<Record<never, never>, true>('/Zarn/text2video_guide');

/** Every location that the app can open; the first is where one leads that doesn't work. */
export const routes = [
  homeRoute,
  splashRoute,
  welcomeRoute,
  frontPrivacyRoute,
  guideReviewRoute,
  interestModelRoute,
  diyLabRoute,
  imageCropRoute,
  webActivityRoute,
  searchRoute,
  groupRoute,
  magicRoute,
  magicConfigRoute,
  prepareRoute,
  resultRoute,
  imageEditorRoute,
  prepareDiyLabRoute,
  toolsRoute,
  aiProfileCreateRoute,
  aiPhotoResultRoute,
  aiFiltersRoute,
  aiVideosRoute,
  savedPhotoRoute,
  videoResultRoute,
  textToVideoRoute,
  videoCreateRoute,
  hugClipCreateRoute,
  customImageToVideoRoute,
  videoPreviewRoute,
  imageToVideoDoubleGuideRoute,
  imageToVideoSingleGuideRoute,
  textToVideoGuideRoute,
] as const;

/** The app's one page stack. Code without a page uses it too. */
export const appRouter = new Navigator(routes);

/** Leaves everything that is open and shows the home page. */
export const goHome = (): void => appRouter.go(homeRoute);
