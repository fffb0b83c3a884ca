import type { FeatureArea } from '../data/feature-area';
import type { PaintMode, ResultTaskType } from '../data/photo-draw';

type None = undefined;
interface Template {
  model_id: number;
}
interface Position {
  position: FeatureArea;
}
/** A card that opened by itself when the app started, by its place in the list. */
interface OpenScreen extends Template {
  index: number;
}
interface ScreenStart {
  index: number;
  model_id?: number | undefined;
}
type ScreenEnd = ScreenStart & { action: 'click' | 'close' };
/** The home page's footer, the search page, the side panel, or the tip that comes by itself. */
interface WishPlace {
  wish_from: 'A' | 'B' | 'C' | 'D';
}
interface Chat {
  chat_mode: 1;
}
type PhotoFeature = 'restoration' | 'filter';
export type ToolFeature = 'chatedit' | 'enhancer' | 'editor';
interface DrawFailReason {
  drawfail_reason: string;
}
/** The platform is named as its button is. */
interface Shared extends Template {
  platform: string;
}
interface HighResFailure {
  hdfail_reason: string;
  error_code: number;
}
/** 0 for the general mode, 1 for the advanced one. */
interface MagicBrush {
  MagicBrush_mode: 0 | 1;
}
interface Painted extends Template {
  paintmodel_id: PaintMode;
}
interface Enhancer {
  EH_type: 'Anime' | 'Realistic';
}
interface LoadedAd {
  networkName: string;
  revenue: number;
  adUnitId: string;
}
interface AdTrouble {
  errorCode: string | undefined;
  message: string | undefined;
  failureInfo: string | undefined;
}
/** What is drawn meanwhile, by its number. */
interface InterstitialScene {
  inter_scence: number | undefined;
}
interface RewardScene {
  reward_scence: number | undefined;
}
type Interstitial = LoadedAd & InterstitialScene & { displayName: string };
type Rewarded = LoadedAd & RewardScene & { displayName: string };

/**
 * Every event that the app reports, with its parameters, spelled as the analytics accounts know them. The beginning
 * of a name decides how often it is sent: "AInewuser_" and "NU_" once in the life of the installation, "AIDAUuser_"
 * once a day, all others each time.
 */
export interface Events {
  // The app
  AInewuser_openapp: None;
  AInewuser_getstarted_page: None;
  AInewuser_rateguide_show: None;
  AInewuser_rateguide_click: None;
  AInewuser_privacy_start: None;
  AInewuser_privacy: None;
  AInewuser_prefer: { prefer: string };
  config_from_server: { is_from: boolean; config_code: string | undefined };
  AInewuser_adjust_attinfo: { get_interval: number; current_route: string; [about: `client_${string}`]: unknown };
  sse_connected: None;
  apply_setup: {
    config_code: string | undefined;
    is_attribution: boolean;
    is_default: boolean;
    current_route: string;
  };

  // Home and the lists of templates
  AInewuser_list_success: None;
  AInewuser_bottompopup_loadpic: None;
  AIDAUuser_Profile: None;
  NU_sidebar_show: None;
  AIDAUuser_tools_click: { tool_type: string };
  AIDAUuser_miniicons_click: { index: number };
  AInewuser_video_page: None;
  NU_filter_page: None;
  NU_RE_start: None;
  NU_filter_choosetype: Template;

  // Searching; the type says where the words came from
  AIDAUuser_search_click: None;
  search_click: None;
  AIDAUuser_search_history: None;
  search_ask: { Search_type: 'A' | 'B' | 'C' | 'D' | 'E' };
  search_empty: None;
  AIDAUuser_search_modelstart: Template;
  search_modelstart: Template;
  search_success: None;
  AIDAUuser_search_leave: None;
  search_leave: None;
  search_info: {
    keyword: string;
    search_time: string;
    timestamp: number;
    country: string | undefined;
    language: string | undefined;
  };

  // Opening something
  r_filter_click: Template & { group_id?: string; group_index: number };
  draw_choosetype: Template;
  NU_homepage_preset: Position;
  AInewuser_choosetype: Template;
  AIDAUuser_choosetype: Template;
  click_activity: Template;
  click_notification: { notification_type: 'background' | 'launch'; data: Readonly<Record<string, string>> };
  NU_preset_Preview_show: Position;
  AInewuser_previewpage_show: None;
  previewpage_show: None;
  AInewuser_previewpage_path: { position: string };
  previewpage_usepreset_path: { position: string };
  AInewuser_previewpage_horizonslide: None;
  previewpage_usepreset: None;
  NU_filter_start: Template;
  NU_preset_Preview_use: Position;
  AInewuser_previewpage_usepreset: Position;
  AIDAUuser_Featspot_click: { featspot_id: string };

  draw_start: Template;
  draw_upload: Template;
  AInewuser_start: Template;
  AInewuser_uploadsuccess: Template;
  AIDAUuser_uploadsuccess: Template;
  AInewuser_screen_uploadsuccess: OpenScreen;
  AIDAUuser_screen_uploadsuccess: OpenScreen;
  AInewuser_bottompopup_uploadsuccess: Template;
  NU_filter_uploadpic: None;
  NU_preset_Uploadsuccess: Position;
  NU_RE_uploadpic: None;
  NU_MagicBrush_start: None;

  // What speaks up by itself
  AInewuser_firstopen: None;
  NU_homepage: None;
  AIDAUuser_firstopen: None;
  AInewuser_reminder_popup: None;
  Ainewuser_reminder_success: None;
  notify_perm_dialog_show: { trigger_scene: string };
  notify_perm_dialog_enable: { trigger_scene: string };
  notify_perm_dialog_dismiss: { trigger_scene: string };
  AInewuser_rateapp: None;
  AInewuser_bottompopup_show: Template;
  AInewuser_bottompopup_try: Template;
  AInewuser_bottompopup_leave: Template;
  NU_bottompopup_usepreset: Position;
  OCRpopup_show: None;
  OCRpopup_click: None;
  AInewuser_screen: None;
  AIDAUuser_screen: None;
  AInewuser_screen_end: ScreenEnd;
  AIDAUuser_screen_end: ScreenEnd;
  AInewuser_screen_start: ScreenStart;
  AIDAUuser_screen_start: ScreenStart;
  personalizedpopup_show: None;
  personalizedpopup_click: None;
  version_update_show: { mode: '1' | '2' | '3' };

  // Wishes, and what else the side panel has
  wishpopup_show: WishPlace;
  wishpopup_clickupload: WishPlace;
  Homepage_uploadwish: None;
  search_uploadwish: None;
  WishtoChatEdit_show: None;
  WishtoChatEdit_click: None;
  Recommendwishpopup_show: None;
  Recommendwishpopup_click: None;
  AIDAUuser_ShareAPP: None;

  // Picking photos
  AInewuser_pic_auth: { pic_auth_type: 'ALL' | 'PART' | 'NONE' };
  AInewuser_clickcreation: None;
  AIDAUuser_photorecent_delete: None;
  NU_multi_face: { general_record: 1 };
  NU_nopeople_popup: { position: 'FR' };
  NU_nobody_popup: { position: string };

  // Videos
  AInewuser_video_choosetype: Template;
  AIDAUuser_video_choosemodel: Template;
  video_choosetype: Template;
  AInewuser_video_start: Template;
  video_start: Template;
  AInewuser_video_uploadsuccess: None;
  video_uploadsuccess: None;
  NU_Sora2_prepare: None;
  NU_Sora2_clicktemplate: None;
  NU_Sora2_uploadreferpic: None;
  prompt_banned: { prompt: string };
  AInewuser_video_drawclick: Template;
  video_drawclick: Template;
  AInewuser_video_uploadserver: Template;
  video_uploadserver: Template;
  AInewuser_video_uploadserver_failed: Template & { upload_error: string };
  video_uploadserver_failed: { reason_code: number };
  NU_Sora2_drawstart: None;
  AInewuser_video_askdraw_success: Template;
  video_askdraw_success: Template;
  video_askdraw_failed: { askdrawfail_reason: string };
  AInewuser_video_drawfailed: Template & { draw_error: string };
  video_fail: { videofail_reason: string };
  NU_Sora2_drawsuccess: None;
  AInewuser_video_drawsuccess: Template;
  video_success: Template;
  AInewuser_video_drawsuccess_x2: Template;
  video_drawsuccessx2: Template;
  AInewuser_video_review: Template;
  video_review: Template;
  delete_project_show: None;
  delete_project_success: None;
  AInewuser_video_save: Template;
  video_save: Template;
  NU_Sora2_save: None;

  // Photos and tools
  draw_click: Template & { feature: PhotoFeature | ToolFeature };
  AInewuser_bottompopup_drawclick: Template;
  AInewuser_bottompopup_startclick: Template;
  NU_filter_startclick: None;
  AInewuser_screen_drawclick: OpenScreen;
  AIDAUuser_screen_drawclick: OpenScreen;
  AInewuser_drawclick: Template;
  AIDAUuser_drawclick: Template;
  NU_filter_drawclick: Template;
  draw_custom_prompt_show: Template;
  NU_aiphoto_showset: None;
  NU_aiphoto_showset_click: None;
  NU_aiphoto_showintro: None;
  NU_aiphoto_showuploadintro: None;
  NU_aiphoto_show_introduce: None;
  NU_aiphoto_showintro_click: None;
  NU_aiphoto_gender: None;
  NU_aiphoto_uploadpic: None;
  NU_aiphoto_drawstart: None;
  AIDAUuser_Diylab_recentphotos: None;
  AIDAUuser_Diylab_camera: None;
  AIDAUuser_Diylab_crop: None;
  NU_diylab_start: None;
  AIDAUuser_Diylab_creat: None;
  AIDAUuser_Diylab_drawclick: None;
  draw_uploadserver_failed: Template;
  all_draw_success: Template & { task_type: ResultTaskType };
  AInewuser_drawsuccess: Template;
  AInewuser_bottompopup_drawsuccess: Template;
  AInewuser_screen_drawsuccess: OpenScreen;
  AInewuser_drawfailed: Template;
  draw_failed: { drawfail_reason: string; model_id?: number };
  NU_preset_drawsuccess: Position;
  NU_create_x_2: None;
  NU_create_x_3: None;
  NU_create_x_5: None;
  NU_create_x_10: None;
  AInewuser_AllDraw_x2: None;
  AInewuser_AllDraw_x3: None;
  AInewuser_AllDraw_x5: None;
  AInewuser_AllDraw_x10: None;

  // Drawing from photos, in the order of a draw
  search_success_use: None;
  personalizedpopup_click_use: None;
  NU_preset_drawstart: Position;
  NU_filter_drawstart: None;
  NU_RE_drawclick: None;
  r_draw_click: Template & { group_id?: string | undefined; group_index: 0 };
  draw_page_process_show: Template;
  draw_uploadserver: Template;
  AInewuser_upload_server: Template;
  AInewuser_guide_upload: None;
  AIDAUuser_Diylab_uploadsuccess: None;
  AInewuser_askdraw_success: Template;
  draw_askdraw_success: Template;
  AIDAUuser_Diylab_asksuccess: None;
  NU_diylab_drawstart: None;
  NU_RE_drawstart: None;
  draw_page_result_show: Template;
  draw_download_failed: { draw_download_failed_count: number };
  draw_success: Template & { feature: PhotoFeature | ToolFeature };
  AIDAUuser_drawsuccess: None;
  AIDAUuser_screen_drawsuccess: OpenScreen;
  OCRpopup_click_use: None;
  AInewuser_guide_drawsucess: None;
  NU_RE_drawsuccess: None;
  NU_filter_drawsuccess: Template;
  NU_aiphoto_drawsuccess: None;
  NU_diylab_drawsuccess: None;
  AIDAUuser_Diylab_drawsuccess: None;
  AInewuser_morestyle_success: Template;
  morestyle_success: Template;
  NU_filter_morestyle_success: Template;
  NU_aiphoto_morestyle_success: None;
  AInewuser_redraw_success: Template;
  redraw_success: Template;
  NU_filter_redraw_success: None;
  NU_aiphoto_redraw_success: None;
  AInewuser_changephoto_success: None;
  changephoto_success: Template;
  NU_filter_changephoto_success: None;
  NU_aiphoto_changephoto_success: None;
  AInewuser_Variation_success: None;
  Variation_success: Template;
  NU_aiphoto_variation_success: None;
  NU_filter_drawfailed: Template;
  AInewuser_guide_drawfail: DrawFailReason;
  AInewuser_guide_uploadfail: { uploadfail_reason: string };
  error_upload_failed: None;
  draw_uploadfail: { uploadfail_reason: string };
  AIDAUuser_uploadfailed: Template & { uploadfailed_reason: string };
  error_others: { error_msg: string; error_code: number; status_code: number };
  error_sensitive_pic: None;
  error_server_reject: { error_code: number };
  network_error: { error_reason: string; error_info?: string | undefined };
  AInewuser_morestyle_failed: DrawFailReason;
  morestyle_failed: Template & DrawFailReason;
  AInewuser_redraw_failed: DrawFailReason;
  redraw_failed: Template & DrawFailReason;
  AInewuser_changephoto_failed: DrawFailReason;
  changephoto_failed: Template & DrawFailReason;
  AInewuser_Variation_failed: DrawFailReason;
  Variation_failed: Template & DrawFailReason;
  AIDAUuser_drawfail: Template & DrawFailReason;
  AInewuser_switchcheck: Template;
  AInewuser_orignalPic: None;
  AInewuser_end: { leave: 'back' };
  AIDAUuser_end: { leave: 'back' };
  draw_end: Template & { draw_end_leave: 'back' };
  AInewuser_FirstBackHome: None;

  // Ads
  adsnotready_inter: None;
  ai_for_inter: { scene: 1; ready: boolean };
  ai_interstitial_onAdLoaded: LoadedAd;
  ai_interstitial_onAdLoadFailed: AdTrouble;
  ai_interstitial_onAdDisplayed: Interstitial;
  ai_interstitial_onAdDisplayFailed: InterstitialScene;
  ai_interstitial_onAdClicked: Interstitial;
  ai_interstitial_onAdHidden: Interstitial;
  ai_interstitial_onAdRevenuePaid: Interstitial;
  ai_reward_onAdLoaded: LoadedAd & { displayName: string };
  ai_reward_onAdLoadFailed: AdTrouble;
  ai_reward_onAdDisplayed: Rewarded & { uuid: string };
  ai_reward_onRewardedVideoStarted: Rewarded;
  ai_reward_onAdDisplayFailed: RewardScene & AdTrouble;
  ai_reward_onAdClicked: Rewarded;
  ai_reward_onRewardedVideoCompleted: Rewarded;
  ai_reward_onAdHidden: Rewarded;
  ai_reward_onUserRewarded: Rewarded;
  ai_reward_onAdRevenuePaid: Rewarded;

  // The magic brush
  NU_MagicBrush_uploadpic: None;
  AIDAUuser_magicbrush_start: None;
  AIDAUuser_magicbrush_maskdraw: None;
  AIDAUuser_magicbrush_crop: None;
  AIDAUuser_magicbrush_promptenter: None;
  AIDAUuser_magicbrush_drawclick: Painted;
  magicbrush_draw: Painted;
  NU_MagicBrush_drawstart: MagicBrush;
  NU_MagicBrush_drawsuccess: MagicBrush;
  AIDAUuser_magicbrush_success: Painted;
  magicbrush_drawsuccess: Painted;
  magicbrush_save: Painted;
  NU_MagicBrush_save: MagicBrush;
  NU_MagicBrush_share: MagicBrush;
  magicbrush_share: Painted;

  // Going on from a picture
  AInewuser_redraw_start: Template;
  redraw_start: Template;
  AInewuser_redraw_click: None;
  redraw_click: Template & {
    redraw_click_imagine: number;
    redraw_click_size: string;
    redraw_click_skin: number;
    redraw_click_gender: number;
  };
  NU_filter_redraw_click: None;
  AInewuser_changephoto_start: Template;
  changephoto_start: Template;
  AInewuser_changephoto_click: Template;
  changephoto_click: Template;
  NU_filter_changephoto_click: None;
  AInewuser_morestyle_start: Template;
  morestyle_start: Template;
  AInewuser_morestyle_click: Template;
  morestyle_click: Template;
  NU_filter_morestyle_click: Template;
  Variation_start: Template;
  AInewuser_Variation_click: None;
  Variation_click: Template;
  AIDAUuser_live_click: None;
  AIDAUuser_live_start: None;
  NU_filter_Live_click: None;
  NU_filter_Live_success: None;
  AInewuser_redrawTutorial: None;
  AInewuser_HDTutorial: None;
  AInewuser_HD_start: Template;
  HD_start: Template;
  AInewuser_HD_click: Template;
  HD_click: Template;
  NU_filter_HD_click: None;
  AInewuser_HD_success: None;
  HD_success: Template;
  NU_filter_HD_success: None;
  NU_aiphoto_HD_success: None;
  AInewuser_HD_failed: HighResFailure;
  HD_failed: Template & HighResFailure;

  // Saving
  draw_savesuccess: Template & { feature: PhotoFeature | ToolFeature };
  NU_preset_save: Position;
  NU_filter_save: None;
  NU_aiphoto_save: None;
  NU_diylab_save: None;
  AInewuser_savesuccess: None;
  AIDAUuser_savesuccess: None;
  r_save_click: Template & { group_id?: string | undefined; group_index: 0 };
  AInewuser_save: Template;
  AIDAUuser_save: None;
  AIDAUuser_Diylab_save: None;
  NU_RE_save: None;
  AInewuser_synthesispage_save: None;
  synthesispage_save: None;

  // Sharing
  AInewuser_sharepage: { location: 2 };
  AIDAUuser_sharepage: { location: 2 };
  draw_sharepage: Template;
  AIDAUuser_Diylab_sharepage: { location: 2 };
  AIDAUuser_TemplateEditor_start: Template;
  AIDAUuser_TemplateEditor_save: Template;
  AInewuser_vclick: None;
  AIDAUuser_vclick: None;
  draw_vclick: Template;
  AInewuser_vsuccess: None;
  AIDAUuser_vsuccess: None;
  draw_vsuccess: Template;
  AIDAUuser_vloud: None;
  AIDAUuser_vmute: None;
  draw_vshare: Shared;
  AInewuser_vshare: Template;
  draw_vsavesuccess: Template;
  AInewuser_vsavesuccess: None;
  AInewuser_cshare: None;
  draw_cshare: Template;
  AInewuser_csavesuccess: None;
  draw_csavesuccess: Template;
  NU_filter_share: None;
  NU_aiphoto_share: None;
  NU_diylab_share: None;
  NU_preset_share: Position;
  r_share_click: Template & { group_id?: string | undefined; group_index: 0 };
  draw_pshare: Shared;
  all_share_success: Shared;
  AInewuser_pshare: None;
  AIDAUuser_ALL_share: Template;
  AIDAUuser_Diylab_share: { platform: string };

  // The page with the tools
  AInewuser_synthesispage_show: None;
  synthesispage_show: None;
  NU_NSFW_popup: { position: string };

  // One tool each
  NU_EH_start: None;
  AInewuser_EH_start: None;
  EH_start: None;
  NU_EH_uploadpic: None;
  AInewuser_EH_uploadpic: None;
  EH_uploadpic: None;
  AInewuser_EH_actionpage: None;
  EH_actionpage: None;
  AIDAUuser_photoenhancer_switchstyle: None;
  NU_EH_drawclick: Enhancer;
  AInewuser_EH_drawstart: None;
  EH_drawstart: None;
  AIDAUuser_photoenhancer_drawclick: { style: string };
  NU_dressup_start: None;
  AInewuser_dressup_start: None;
  dressup_start: None;
  NU_dressup_uploadpic: None;
  AInewuser_dressup_actionpage: None;
  dressup_uploadpic: None;
  dressup_actionpage: None;
  NU_dressup_clicktemplate: None;
  AInewuser_dressup_clicktemplate: None;
  dressup_clicktemplate: None;
  AInewuser_dressup_clicktemplate_x2: None;
  dressup_clicktemplate_x2: None;
  NU_dressup_uploadcustom: None;
  AInewuser_dressup_uploadcustom: None;
  dressup_uploadcustom: None;
  dressup_drawstart: None;
  NU_dressup_apply: None;
  AInewuser_dressup_apply: None;
  dressup_apply: None;
  NU_BG_start: None;
  NU_BG_uploadpic: None;
  NU_BG_apply: None;
  NU_chat_start: None;
  NU_chat_uploadpic: None;
  NU_chat_drawclick: Chat;
  NU_Muscle_start: None;
  NU_Makeup_start: None;
  NU_Hair_start: None;
  NU_Muscle_uploadpic: None;
  NU_Muscle_clicktemplate: None;
  NU_Muscle_apply: None;
  NU_Makeup_uploadpic: None;
  NU_selectface: { general_record: 1 };
  NU_Makeup_clicktemplate: None;
  NU_Makeup_apply: None;
  NU_Hair_uploadpic: None;
  NU_Hair_clicktemplate: None;
  NU_Hair_apply: None;
  NU_Removal_start: None;
  NU_Removal_uploadpic: None;
  NU_Removal_apply: None;
  NU_click_eraser: { general_record: 1 };
  NU_apply_eraser: { general_record: 1 };
  NU_BG_drawstart: None;
  NU_BG_drawsuccess: None;
  NU_BG_save: None;
  NU_chat_drawstart: Chat;
  NU_chat_drawsuccess: Chat;
  NU_chat_save: Chat;
  NU_dressup_drawstart: None;
  AInewuser_dressup_post_success: None;
  AIDAUuser_dressup_post_success: None;
  dressup_post_success: None;
  NU_dressup_drawsuccess: None;
  AInewuser_dressup_drawsuccess: None;
  AIDAUuser_dressup_drawsuccess: None;
  dressup_drawsuccess: None;
  NU_dressup_save: None;
  AInewuser_dressup_save: None;
  AIDAUuser_dressup_save: None;
  dressup_save: None;
  NU_EH_drawstart: Enhancer;
  NU_EH_drawsuccess: Enhancer;
  AInewuser_EH_drawsuccess: None;
  EH_drawsuccess: None;
  NU_EH_save: Enhancer;
  AInewuser_EH_save: None;
  EH_save: None;
  NU_Hair_drawstart: None;
  NU_Hair_drawsuccess: None;
  NU_Hair_save: None;
  NU_Makeup_drawstart: None;
  NU_Makeup_drawsuccess: None;
  NU_Makeup_save: None;
  NU_Muscle_drawstart: None;
  NU_Muscle_drawsuccess: None;
  NU_Muscle_save: None;
  NU_Removal_drawstart: None;
  NU_Removal_drawsuccess: None;
  NU_Removal_save: None;
}

type NameFor<Params> = { [Name in keyof Events]: Events[Name] extends Params ? Name : never }[keyof Events];
/** Names of events that say nothing but that something happened. */
export type BareEvent = NameFor<None>;
