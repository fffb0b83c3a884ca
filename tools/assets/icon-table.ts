export interface IconLook {
  /** Colour of what the drawing leaves open. */
  colour?: string;
  /** Free room around the drawing, in units of its grid of 24. */
  room?: number;
  /** Colour of a disc under the drawing, as wide as the icon. */
  disc?: string;
  /** Free room around the disc, where a finger may touch too. */
  margin?: number;
  /** For icons that lie on pictures and clips. */
  hasShadow?: boolean;
  /** Width of the lines, where the drawing's own is made for another size. */
  weight?: number;
  /** Degrees. */
  turn?: number;
}

export type Icon = [file: string, drawing: string, size: number, look?: IconLook];

const overPictures = 'rgba(14,14,14,.55)';
const greyOnWhite = '#8C8D98';
const onBlack = '#2E2F35';
const accent = '#8E77F8';
const accentOnWhite = '#7A5CF5';
const bright = '#B6B6C9';
const quiet = '#A7A7AC';
const dim = '#686973';
const onSticker: IconLook = { colour: '#1A1B1D', room: 4, disc: '#ffffff' };

/** Which drawing of `icons/` each file shows, and how wide it is on the screen. */
export const icons: Icon[] = [
  ['ic_close_round.png', 'close-disc', 28],
  ['ic_back.png', 'back', 24],
  ['ic_arrow.png', 'chevron-down', 12],
  ['ic_load_fail.png', 'picture-off', 30],
  ['ic_take_photo.png', 'camera', 40],
  ['ic_save.png', 'save', 25],
  ['ic_album.png', 'album', 40],
  ['ic_plus.png', 'plus', 30],
  ['ic_ashcan.png', 'bin', 18],
  ['ic_delete.png', 'bin', 18],
  ['icon_gallery_safe.png', 'album-safe', 24],
  ['ic_video_fail.png', 'video-failed', 13, { colour: '#E93742' }],
  ['ic_img_t2v.png', 'picture-add', 21, { room: 1 }],
  ['ic_duration_t2v.png', 'clock', 21, { room: 1 }],
  ['ic_delete_t2v.png', 'clear-text', 30, { room: 4 }],
  ['ic_delete_chat_edit.png', 'remove-badge', 16],
  ['ic_failed_warn.png', 'warning', 14],
  ['ic_video_refresh.webp', 'refresh', 30, { room: 3 }],
  ['ic_project_delete.png', 'bin', 60, { room: 12, disc: 'rgba(255,255,255,.2)' }],
  ['ic_video.png', 'camcorder', 30, { room: 8, disc: overPictures }],
  ['ic_volume_up_bold.png', 'sound-on', 20],
  ['ic_volume_off_bold.png', 'sound-off', 20],
  ['ic_player_state_start.png', 'play', 35, { room: 1, hasShadow: true }],
  ['ic_minimize.webp', 'minimize', 16],
  ['ic_play_white.png', 'play', 16],
  ['ic_pause_white.webp', 'pause', 16],
  ['ic_create_arrow.png', 'guide-arrow', 33],
  ['ic_checked_2.png', 'tick-disc', 15],
  ['flag_me_done.png', 'badge-done', 12],
  ['flag_me_fail.png', 'badge-failed', 12],
  ['ic_search_action.png', 'search', 33, { room: 8, disc: 'rgba(255,255,255,.1)' }],
  ['ic_more_action.png', 'menu', 33, { room: 8, disc: 'rgba(255,255,255,.1)' }],
  ['ic_flag_video.png', 'camcorder', 25, { room: 8, disc: overPictures }],
  ['ic_group_shot.png', 'people', 25, { room: 6, disc: overPictures }],
  ['ic_profile_add.png', 'plus', 23, { colour: '#000000' }],
  ['ic_crop_free.png', 'crop-free', 25],
  ['ic_withdraw.png', 'undo', 20, { colour: dim }],
  ['ic_withdraw_white.png', 'undo', 20],
  ['ic_forward.png', 'redo', 20, { colour: dim }],
  ['ic_forward_white.png', 'redo', 20],
  ['ic_mosaic.webp', 'mask', 33, { room: 6, disc: overPictures }],
  ['ic_mosaic2.webp', 'mask', 33, { room: 6, disc: accent }],
  ['ic_eraser2.png', 'touch-up', 33, { room: 6, disc: overPictures }],

  ['ic_result_chat.png', 'chat-spark', 21],
  ['ic_result_hd.png', 'hd', 21],
  ['ic_result_live.png', 'live', 21],
  ['ic_result_variation.png', 'variation', 21],
  ['ic_result_share.png', 'share', 21],
  ['ic_result_back.png', 'back', 30, { room: 3, hasShadow: true }],
  ['ic_result_switch.png', 'picture-swap', 25],
  ['ic_compare.png', 'compare', 33, { room: 7, disc: overPictures }],
  ['ic_redraw_black.png', 'again', 13, { colour: '#000000', weight: 2.8 }],
  ['ic_redo.png', 'again', 70, { room: 3, weight: 1.6 }],
  ['ic_failed_tips.png', 'alert', 70, { room: 3, weight: 1.6 }],
  ['ic_restart.png', 'again', 18, { weight: 2.4 }],
  ['ic_retry_download_composite.png', 'fetch-again', 20, { weight: 2.1 }],
  ['ic_nsfw_close.png', 'eye-off', 66, { room: 1 }],
  ['ic_arrow_up.png', 'chevron-down', 14, { turn: 180 }],
  ['ic_add_queue.png', 'queue-add', 22, { colour: accentOnWhite }],
  ['ic_crop_round.png', 'crop', 54, { ...onSticker, room: 9, margin: 13 }],
  ['ic_vertical_on.png', 'frame-upright', 30, { colour: bright, room: 1 }],
  ['ic_vertical_off.png', 'frame-upright', 30, { colour: dim, room: 1 }],
  ['ic_horizontal_on.png', 'frame-upright', 30, { colour: bright, room: 1, turn: 90 }],
  ['ic_horizontal_off.png', 'frame-upright', 30, { colour: dim, room: 1, turn: 90 }],
  ['ic_question_mark_small.png', 'question', 11],
  ['ic_male.png', 'male', 20, { colour: '#D9D9D9' }],
  ['ic_female.png', 'female', 20, { colour: '#D9D9D9' }],
  ['ic_favorite_yes.png', 'heart', 18, { colour: '#FF4D57' }],
  ['ic_face_list_edit.png', 'pencil', 25, { room: 1 }],
  ['ic_draw_ad.png', 'watch', 22],
  ['ic_plus_gray.png', 'plus', 20, { colour: quiet, weight: 2.4 }],
  ['ic_emoji_arraw_left.png', 'badge-arrow', 15],
  ['ic_emoji_arraw_right.png', 'badge-arrow', 15, { turn: 180 }],

  ['ic_result_album.png', 'album', 30, { room: 3, hasShadow: true }],
  ['ic_undo_left.png', 'undo', 20],
  ['ic_render_fail.png', 'picture-failed', 95, { weight: 1.6 }],
  ['ic_image_reload.webp', 'picture-again', 95, { weight: 1.6 }],
  ['ic_image_done.png', 'tick', 20],
  ['ic_image_redraw.png', 'again', 16, { weight: 2.4 }],
  ['ic_change_dress.png', 'again', 25, { ...onSticker, room: 9, weight: 2.6 }],
  ['ic_enhancer_realistic.png', 'camera', 20],
  ['ic_enhancer_anime.png', 'drawn-face', 20],
  ['ic_notify_warning.png', 'warning', 70],
  ['ic_bs_exit.png', 'exit', 18, { colour: '#000000', weight: 2.1 }],
  ['ic_bs_cross.png', 'cross', 13, { colour: '#000000', room: -4, weight: 2.1 }],

  ['btn_share_save_round.png', 'save', 50, { room: 12, disc: onBlack }],
  ['btn_share_copy_round.png', 'link', 50, { room: 12, disc: onBlack }],
  ['btn_share_more_round.png', 'more', 50, { room: 12, disc: onBlack }],
  ['btn_share_instagram_round.png', 'brand-instagram', 50, { room: 11, disc: 'url(#instagram)' }],
  ['btn_share_facebook_round.png', 'brand-facebook', 50, { colour: '#0866FF' }],
  ['btn_share_whatsapp_round.png', 'brand-whatsapp', 50, { room: 10, disc: '#25D366' }],
  ['btn_share_tiktok_round.png', 'brand-tiktok', 50, { room: 12, disc: '#ffffff', colour: '#000000' }],
  ['ic_group_compare.png', 'compare', 20],
  ['ic_group_origin.png', 'picture', 20],
  ['ic_template.png', 'palette', 20],
  ['ic_group_video.png', 'clip', 20],
  ['ic_editor.png', 'pencil', 15, { weight: 2.5 }],
  ['ic_result_home.png', 'tab-home', 30, { room: 3 }],
  ['ic_music_on.png', 'music', 30, { room: 8, disc: overPictures }],
  ['ic_music_off.png', 'music-off', 30, { room: 8, disc: overPictures }],
  ['ic_profile_ashcan.png', 'bin', 22],
  ['tool_new_flag.png', 'badge-new', 20],

  ['ic_chat_add_pic.png', 'picture-add', 16, { weight: 2.1 }],
  ['ic_small_arrow.png', 'back', 10, { turn: 90, weight: 3.2 }],
  ['ic_ring_selected.png', 'ring', 20, { weight: 2, turn: 130 }],
  ['ic_paint_removal.png', 'brush', 15, { weight: 2.2 }],
  ['ic_eraser.png', 'touch-up', 14, { colour: greyOnWhite, weight: 2.3 }],
  ['ic_pen.png', 'brush', 14, { colour: greyOnWhite, weight: 2.3 }],

  ['ic_i2v_crop.png', 'crop', 18, { weight: 2.1 }],
  ['ic_swap.png', 'swap', 20],
  ['ic_flip.png', 'mirror', 18, { room: -2, weight: 1.7 }],
  ['ic_photo_up.png', 'picture-add', 50, { colour: quiet, weight: 1.5 }],

  ['ic_search.png', 'search', 12, { colour: quiet, weight: 2.8 }],
  ['ic_search_clean.png', 'close-disc', 17],
  ['ic_search_key.png', 'back', 11, { colour: quiet, weight: 2.9, turn: 45 }],
  ['ic_search_refresh.png', 'refresh', 14, { colour: quiet, weight: 2.3 }],
  ['ic_sr_love.png', 'heart', 13, { colour: '#FF4D57' }],

  ['ic_wish.png', 'wand', 19],
  ['btn_open_screen.png', 'back', 33, { colour: '#1A1B1D', room: 7, disc: '#ffffff', weight: 2.4, turn: 180 }],
  ['ic_open_screen_close.png', 'cross', 30, { room: 2, disc: overPictures, weight: 2 }],
  ['ic_profile_user.png', 'person', 21],
  ['ic_profile_copy.png', 'copy', 13, { colour: quiet, weight: 2.4 }],
  ['ic_profile_share.png', 'share', 21],
  ['ic_profile_feedback.png', 'message', 21],
  ['ic_profile_wish.png', 'wand', 21],
  ['ic_profile_terms.png', 'document', 21],
  ['ic_profile_privacy.png', 'shield', 21],
  ['ic_copied.png', 'tick-disc', 15],

  ['ic_eraser_selected.png', 'touch-up', 20, { weight: 2 }],
  ['ic_eraser_normal.png', 'touch-up', 20, { colour: quiet, weight: 2 }],
  ['ic_ring_normal.png', 'ring', 20, { colour: quiet, weight: 2, turn: 130 }],
  ['ic_paint_selected.png', 'brush', 20, { weight: 2 }],
  ['ic_paint_normal.png', 'brush', 20, { colour: quiet, weight: 2 }],
  ['ic_clear.png', 'bin', 20],
  ['ic_reverse.png', 'invert', 20],
  ['ic_inpaint_fit.png', 'fit', 20],
  ['ic_prompt_guide_down.png', 'chevron-down', 12],
  ['ic_magic_question.png', 'question', 11],
  ['ic_mode_advanced.png', 'sparks', 27, { room: 1 }],
  ['ic_mode_general.png', 'brush', 27, { room: 1 }],
  ['ic_new_mode.png', 'badge-new', 27],
  ['ic_edit.png', 'pencil', 43, { room: 9, disc: overPictures }],
  ['ic_image_none.png', 'none', 30, { colour: quiet }],

  ['ic_notify_done.webp', 'tick-disc', 22],
  ['img_ai_profile_guide_arraw.png', 'guide-arrow', 50, { colour: accent }],
];

/** The handles at a sticker's corners. */
export const stickerIcons: Icon[] = [
  ['ic_sticker_delete.png', 'cross', 26, onSticker],
  ['ic_sticker_drag_handle.png', 'turn-and-scale', 26, onSticker],
  ['ic_sticker_xflip.png', 'mirror', 26, onSticker],
];
