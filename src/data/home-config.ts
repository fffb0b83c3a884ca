import { describe } from '../common/describe';
import { bool, converted, type Infer, int, jsonText, listOf, optional, record, required, text } from '../common/record';
import { type DrawModel, describeDrawModel, ratio } from './draw-model';

/** Where a card leads. */
const navTarget = record({
  url: optional('url', text),
  modelId: optional('model_id', text),
  tabName: optional('tab_name', text),
  tabId: optional('tab_id', text),
  modelType: optional('model_type', text),
  /** The number of a tab of the app, from 1. */
  navId: optional('nav_id', int),
});

const tabBanner = record({
  id: required('id', text),
  presetImageUrl: optional('preset_image_url', text),
  btnText: optional('btn_text', text),
  title: optional('title', text),
  subTitle: optional('sub_title', text),
  coverImageUrl: required('cover_image_url', text),
  coverImageBlurHash: required('cover_image_blur_hash', text),
  coverVideoUrl: optional('cover_video_url', text),
  /** One of `CardAction`. */
  clickActionType: required('click_action_type', int),
  contentType: optional('content_type', int),
  actionArgs: required('action_args', jsonText(navTarget)),
  /** Width of the cover divided by its height. */
  materialRatio: optional('material_width_height_ratio', ratio, 1),
});
/** A banner or an inspiration card. */
export type TabBannerModel = Infer<typeof tabBanner>;

const tabFields = record({
  name: required('tab_name', text),
  localTabName: optional('local_tab_name', text),
  moreStyleTitle: optional('more_style_title', text),
  subTitle: optional('sub_title', text),
  tabId: required('tab_id', text),
  backgroundImage: optional('background_image', text),
  backgroundImageBlurHash: optional('background_image_blur_hash', text),
  description: optional('description', text),
  isHidden: optional('is_hidden', bool, false),
  /** Ids of its templates as texts, in the order shown. */
  modelIdList: optional('model_id_list', listOf(text), []),
  /** For each template, which of its cover pairs is shown. */
  selectCoverImageIndexes: optional('select_cover_image_indexes', listOf(int), []),
  banners: optional('banners', listOf(tabBanner)),
  inspires: optional('inspires', listOf(tabBanner)),
  /** One of `TabType`; any other value is a section of templates. */
  tabType: optional('tab_type', int),
  height: optional('height', int),
  minVersion: optional('min_version', text),
  /** What a tap on its header does: one of `CardAction`. */
  index: optional('index', int),
  link: optional('link', text),
  /** The number of a tab of the app, from 1. */
  nav: optional('nav', int),
  /** The feature that its templates belong to. */
  contentAttr: optional('content_attr', int, 0),
  /** How its cards are laid out. */
  layout: optional('layout', int, 0),
  isSpecialGroup: optional('is_special_group', bool),
});

/** A section of the home page, or a group of templates elsewhere. */
export type HomeTabModel = Infer<typeof tabFields> & {
  /** The templates of `modelIdList`; the catalogue fills them in. */
  models: readonly DrawModel[];
};
export const homeTabModel = converted<HomeTabModel>(
  (value) => ({ ...tabFields.read(value), models: [] }),
  tabFields.write,
);

const openScreenCard = record({
  category: required('category', text),
  title: required('title', text),
  name: optional('name', text),
  subTitle: required('sub_title', text),
  btnText: required('btn_text', text),
  coverImageUrl: required('cover_image_url', text),
  coverImageBlurHash: required('cover_image_blur_hash', text),
  originalCoverImageUrl: optional('original_cover_image_url', text),
  originalCoverImageBlurHash: optional('original_cover_image_blur_hash', text),
  clickActionType: required('click_action_type', int),
  /** JSON that the page which shows the card reads. */
  actionArgs: required('action_args', text),
});
/** A large card that opens by itself. */
export type OpenScreenCard = Infer<typeof openScreenCard>;

const slideshowItem = record({
  originalImageUrl: required('original_image_url', text),
  originalImageBlurHash: required('original_image_blur_hash', text),
  genImageUrl: required('gen_image_url', text),
  genImageBlurHash: required('gen_image_blur_hash', text),
});

const loadingTip = record({
  title: required('title', text),
  slideshowListModel: required('slideshow_list', listOf(slideshowItem)),
});

const interest = record({
  modelId: required('model_id', int),
  title: required('title', text),
  type: required('type', int),
  coverBlurHash: required('cover_blur_hash', text),
  cover: required('cover', text),
});

const appVersionInfo = record({
  currentVersion: required('current_version', text),
  imageUrl: optional('notice_image_url', text),
  imageBlurHash: optional('notice_image_blur_hash', text),
  noticeText: required('notice_text', text),
  minVersion: required('min_version', text),
});

/** The document that says what home and the lists of templates show. One wrong record fails it as a whole. */
export const homeConfig = record({
  lastUpdateTime: required('last_update_time', int),
  /** Where the list of all templates is. */
  modelUrl: required('model_url', text),
  tabs: required('tabs', listOf(homeTabModel)),
  aiPhotoTabs: optional('ai_photo_tabs', listOf(homeTabModel)),
  aiVideoTabs: optional('ai_video_tabs', listOf(homeTabModel)),
  aiFilterTabs: optional('ai_filter_tabs', listOf(homeTabModel)),
  aiEditorTabs: optional('ai_editor_tabs', listOf(homeTabModel)),
  loadingTipModel: optional('tips', loadingTip),
  openScreenList: optional('open_screen_list', listOf(openScreenCard)),
  introList: optional('intro_list', listOf(interest)),
  imaginationModels: optional('imagination_models', listOf(text)),
  switchFlag: optional('switch_flag', bool, false),
  soraFaceBlock: optional('sora_face_block', bool),
  appVersionInfo: optional('app_version_info', appVersionInfo),
});
export type HomeConfig = Infer<typeof homeConfig>;

/** The document in a log line. */
export function describeHomeConfig({ lastUpdateTime, tabs, loadingTipModel: tip, openScreenList }: HomeConfig): string {
  return describe('HomeConfig', {
    lastUpdateTime,
    tabs: tabs.map(({ name, models }) => describe('DrawModelGroup', { name, models: models.map(describeDrawModel) })),
    loadingTipModel: tip && describe('LoadingTipModel', { title: tip.title, pictures: tip.slideshowListModel.length }),
    openScreenList: openScreenList?.map((card) => describe('OpenScreenListModel', card)),
  });
}
