/** Kinds of templates, as the backend numbers them. */
export const ModelType = {
  photo: 0,
  freeCrop: 1,
  couple: 2,
  minime: 3,
  diyLab: 5,
  aiPhoto: 6,
  dressUp: 7,
  aiPhotoGroup: 8,
  makeup: 9,
  muscle: 10,
  hair: 11,
} as const;

/** The place on screen that opened a flow. */
export const EntrySource = {
  card: 2,
  homeSection: 3,
  openScreen: 4,
  guessYouLike: 6,
  newUserSheet: 7,
  group: 8,
} as const;

/** The two lists of the works page. */
export const WorksTab = { savedPhotos: 0, aiWorks: 1 } as const;

/** `content_type` of photo templates, of video templates, and of what only looks like one but opens a link. */
export const photoContentType = 0;
export const videoContentType = 2;
export const linkContentType = 1;

/** Templates with a fixed meaning. */
export const TemplateId = {
  /** Tells the future. */
  crystalBall: 135,
  restoration: 755,
  /** The photo itself comes alive. */
  livePhoto: 40000,
  magicBrush: 30001,
  enhancer: 30003,
  removal: 30004,
  dressUp: 30005,
  background: 30006,
  makeup: 30010,
  muscle: 30012,
  chatEdit: 30009,
  /** The same for a picture that was just drawn. */
  resultChatEdit: 60018,
  textToVideo: 30013,
  hair: 30014,
} as const;

/** What a tap on a card or on a section's header does. A header with 0 opens its own section. */
export const CardAction = { template: 0, group: 1, link: 2, appTab: 4, hidden: 5 } as const;

/** `tab_type` of the sections that show cards in place of templates. */
export const TabType = { banners: 1, inspiration: 2 } as const;

/** `layout` of a section that shows a single template, which has no list of its own. */
export const spotlightLayout = 8;
