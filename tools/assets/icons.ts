import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { type AssetFile, picture } from './picture.ts';

interface IconLook {
  /** Colour of what the drawing leaves open. */
  colour?: string;
  /** Free room around the drawing, in units of its grid of 24. */
  room?: number;
  /** Colour of a disc under the drawing, as wide as the icon. */
  disc?: string;
  /** For icons that lie on pictures and clips. */
  hasShadow?: boolean;
}

type Icon = [file: string, drawing: string, size: number, look?: IconLook];

const overPictures = 'rgba(14,14,14,.55)';
const accent = '#8E77F8';
const dim = '#686973';

/** Which drawing of `icons/` each file shows, and how wide it is on the screen. */
const icons: Icon[] = [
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
  ['ic_embedded_play.webp', 'play', 18, { room: 8, disc: overPictures }],
  ['ic_embedded_pause.webp', 'pause', 18, { room: 8, disc: overPictures }],
  ['ic_minimize.webp', 'minimize', 16],
  ['ic_play_white.png', 'play', 16],
  ['ic_pause_white.webp', 'pause', 16],
  ['ic_create_arrow.png', 'guide-arrow', 33],
  ['ic_checked_2.png', 'tick-disc', 15],
  ['ic_toggle_gray.png', 'switch-off', 42],
  ['ic_toggle_light.png', 'switch-on', 42],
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
  ['ic_eraser3.png', 'touch-up', 33, { room: 6, disc: accent }],
];

const onSticker: IconLook = { colour: '#1A1B1D', room: 4, disc: '#ffffff' };

/** The handles at a sticker's corners. */
const stickerIcons: Icon[] = [
  ['ic_sticker_delete.png', 'cross', 26, onSticker],
  ['ic_sticker_drag_handle.png', 'turn-and-scale', 26, onSticker],
  ['ic_sticker_xflip.png', 'mirror', 26, onSticker],
];

const folder = join(import.meta.dirname, 'icons');
const drawingSource = (drawing: string) => readFile(join(folder, `${drawing}.svg`), 'utf8');

const shadow = `<filter id="shadow" x="-30%" y="-30%" width="160%" height="160%">
  <feDropShadow dx="0" dy=".5" stdDeviation="1" flood-opacity=".5"/></filter>`;

async function iconFile([file, drawing, size, look = {}]: Icon, place = 'images/'): Promise<AssetFile> {
  const { colour = '#ffffff', room = 0, disc, hasShadow } = look;
  const source = await drawingSource(drawing);
  const [, width = 24, height = 24] = (/viewBox="0 0 (\d+) (\d+)"/.exec(source) ?? []).map(Number);
  const drawn = source.replace('<svg', `<svg width="${width}" height="${height}"`).replaceAll('currentColor', colour);
  const body = [
    disc && `<circle cx="12" cy="12" r="${12 + room}" fill="${disc}"/>`,
    hasShadow ? `${shadow}<g filter="url(#shadow)">${drawn}</g>` : drawn,
  ];
  return picture(`${place}${file}`, {
    body: body.filter(Boolean).join(''),
    viewBox: `${-room} ${-room} ${width + 2 * room} ${height + 2 * room}`,
    width: size * 3,
    height: Math.round((size * 3 * height) / width),
  });
}

/** Icons that are served as they are drawn. */
const tabIcons: [file: string, drawing: string, colour: string][] = [
  ['ic_tab_home_def', 'tab-home', '#A7A7AC'],
  ['ic_tab_home_sel', 'tab-home-selected', '#FFFFFF'],
  ['ic_tab_asset_def', 'tab-works', '#A7A7AC'],
  ['ic_tab_asset_sel', 'tab-works-selected', '#FFFFFF'],
];

export const iconFiles: AssetFile[] = [
  ...(await Promise.all(icons.map((icon) => iconFile(icon)))),
  ...(await Promise.all(stickerIcons.map((icon) => iconFile(icon, '')))),
  ...tabIcons.map(([file, drawing, colour]) => ({
    path: `images/svg/${file}.svg`,
    make: async () => (await drawingSource(drawing)).replaceAll('currentColor', colour),
  })),
];
