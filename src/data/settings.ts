import { appLogError } from '../common/logger';
import { preferences } from '../platform/preferences';

/** One stored value: its key, its type and what stands for it while it is unset. */
interface Setting<T> {
  readonly key: string;
  get(): T;
  /** Readable at once; answers when it is stored. */
  set(value: T & {}): Promise<boolean>;
  remove(): Promise<boolean>;
}

function setting<T>(key: string, read: (key: string) => T, write = (value: T & {}) => value as never): Setting<T> {
  return {
    key,
    get() {
      try {
        return read(key);
      } catch (error) {
        // Left there, a value of another type would fail at every start.
        void preferences.remove(key);
        appLogError(`The setting "${key}" is damaged and counts as unset`, error);
        return read(key);
      }
    },
    set: (value) => preferences.set(key, write(value)),
    remove: () => preferences.remove(key),
  };
}
const flag = (key: string, unset = false) => setting<boolean>(key, () => preferences.getBool(key) ?? unset);
const count = (key: string) => setting<number>(key, () => preferences.getInt(key) ?? 0);
const time = (key: string) => setting<number | undefined>(key, preferences.getInt);
const real = (key: string) => setting<number>(key, () => preferences.getReal(key) ?? 0);
const text = (key: string) => setting<string | undefined>(key, preferences.getText);
const textList = (key: string) => setting<string[]>(key, () => preferences.getTextList(key) ?? []);
/** Exact to 64 bits, so it is kept as decimal text. */
const bits = (key: string, unset: bigint) =>
  setting<bigint>(
    key,
    () => BigInt(preferences.getText(key) ?? unset),
    (value) => value.toString() as never,
  );

/** Counts by day of the user's calendar and forgets the days before. Gives the day's count. */
const countOfDay = (prefix: string) => ({
  increase(now = new Date()): number {
    const [year, month, day] = [now.getFullYear(), now.getMonth() + 1, now.getDate()];
    const today = count(`${prefix}${year * 10_000 + month * 100 + day}`);
    const next = today.get() + 1;
    void today.set(next);
    removeSettingsWithPrefix(prefix, today.key);
    return next;
  },
});

/** Removes all settings whose keys begin so, but one. */
export function removeSettingsWithPrefix(prefix: string, kept?: string): void {
  for (const key of preferences.keys()) {
    if (key.startsWith(prefix) && key !== kept) void preferences.remove(key);
  }
}

/** All settings of the app. Times are in milliseconds since the epoch. */
export const appPrefs = {
  sessionCount: count('session_count'),
  sessionLastId: text('session_last_id'),
  sessionLastActiveTime: count('session_last_active_time'),
  onlineMinutes: count('online'),
  launchTime: count('sp_key_launch_time'),
  appLaunchCount: count('sp_key_app_launch'),
  attributionId: text('adjust_id'),
  deviceId: text('device_id'),
  taskCount: count('sp_key_task_count'),
  videoRenderCount: count('sp_key_video_render_count'),
  renderCount: count('sp_key_render_count'),
  drawsOfDay: countOfDay('draw_count_daily_'),
  savedImagesOfDay: countOfDay('composite_img_save_count_'),
  cumulativeAdRevenue: real('TotalALLCache'),
  recentUsedType: count('sp_key_recent_used_type'),
  previouslyUsedId: count('sp_key_pre_used_id'),
  /** Ids of the styles used, joined by ",". */
  usedStyles: text('styles'),
  searchHistory: textList('sp_key_search_records'),
  adShowing: flag('ad_showing'),
  adFailureForgiven: flag('ad_fail_can_skip_free', true),
  consentShown: flag('sp_key_ump_show'),
  grantedConsents: textList('granted_consents'),
  adCount: count('sp_key_all_ads_count'),
  rewardedAdCount: count('sp_key_reward_count'),
  notificationAsked: flag('request_notification'),
  notificationAskedIn: (scene: number) => flag(`sp_key_request_notification_${scene}`),
  reviewed: flag('sp_key_reviewed'),
  rateGuideShown: flag('sp_key_shown_rate_guide'),
  guideShown: flag('sp_key_show_guide'),
  textToVideoGuideShown: flag('sp_key_show_t2v_guide'),
  imageToVideoGuideShown: flag('sp_key_i2v_single_guide'),
  videoSound: (id: string | number) => flag(`sp_key_i2v_bg_status_${id}`, true),
  /** One bit for each help page that is still to be shown. */
  userHelp: bits('Zarn_user_help', 2n ** 60n - 1n),
  shareMusic: flag('sp_key_video_music_status', true),
  drawTipShown: flag('sp_key_show_draw_tip'),
  wishTipTime: time('sp_key_show_wish_tip_date'),
  wishesNoticeDay: text('sp_key_show_realize_wishes'),
  /** A wish that has not arrived yet. */
  unsentWish: text('unsent_wish'),
  suggestionsNoticeDay: text('sp_key_show_guess_you_like'),
  updateDialogTime: count('sp_key_today_show_update_dialog'),
  openScreenVersion: (index: number, kind: string) => text(`open_${index}_${kind}`),
  /** An earlier run has led to the home page. */
  homeKnown: flag('home_known'),
  openScreenTime: time('sp_key_today_show_open_screen'),
  magicAdvancedGuide: flag('sp_key_show_magic_advance_guide', true),
  aiProfileIntroShown: flag('sp_key_ai_profile_create_first_screen'),
  prepareGuideShown: flag('shown_prepare_new_user_guide'),
  redrawGuideShown: flag('shown_redraw_new_user_guide'),
  highResolutionGuideShown: flag('shown_hd_new_user_guide'),
  inpaintModeGuideShown: flag('shown_inpaint_mode_guide'),
  typeChoiceGuideShown: flag('choose_type_new_user_guide'),
};
